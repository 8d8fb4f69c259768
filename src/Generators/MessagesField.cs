using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Kelvarin.Generators;

/// <summary>
/// One field of a message: the statements that write and read it, its value in an empty message, and any error in its declaration.
/// </summary>
sealed class MessageField
{
    static readonly SymbolDisplayFormat TypeFormat =
        SymbolDisplayFormat.FullyQualifiedFormat
            .AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    public string Name { get; }
    public string Type { get; }
    public string Empty { get; }
    public string Write { get; }
    public string Read { get; }
    public string? Problem { get; private set; }

    /// <summary>The field's minimum size in bytes.</summary>
    int Least { get; }

    MessageField(IParameterSymbol declared)
    {
        Name = declared.Name;
        Type = Display(declared.Type);
        Empty = EmptyOf(declared.Type);
        string place = "this." + Name;
        if (Has(declared, "ZigzagAttribute")) (Write, Read, Least) = ($"stream.Write({place});", $"stream.Read(out {place});", 1);
        else if (Has(declared, "CompressibleAttribute"))
            (Write, Read, Least) = ($"stream.WriteCompressible({place});", $"stream.ReadCompressible(out {place});", 2);
        else (Write, Read, Least) = Form(declared.Type, place);
    }

    /// <summary>The fields in wire order: those of the primary constructor, which repeats the inherited ones.</summary>
    public static List<MessageField> Of(INamedTypeSymbol type) => Declared(type).Select(p => new MessageField(p)).ToList();

    static IEnumerable<IParameterSymbol> Declared(INamedTypeSymbol type) =>
        type.InstanceConstructors.FirstOrDefault(c =>
            c.DeclaringSyntaxReferences.Any(r => r.GetSyntax() is TypeDeclarationSyntax))?.Parameters
        ?? Enumerable.Empty<IParameterSymbol>();

    /// <summary>An expression that creates an object for deserialization, without allocating its fields.</summary>
    public static string Blank(INamedTypeSymbol type)
    {
        string arguments = string.Join(", ", Declared(type).Select(_ => "default!"));
        return $"new {Display(type.WithNullableAnnotation(NullableAnnotation.NotAnnotated))}({arguments})";
    }

    public static string Display(ITypeSymbol type) => type.ToDisplayString(TypeFormat);

    public static bool IsChild(ITypeSymbol type) => Has(type, "ChildAttribute");

    public static INamedTypeSymbol FamilyOf(INamedTypeSymbol child)
    {
        while (child.BaseType is { } parent && IsChild(parent)) child = parent;
        return child;
    }

    static bool Has(ISymbol symbol, string attribute) => symbol.GetAttributes().Any(a => a.AttributeClass?.Name == attribute);

    (string Write, string Read, int Least) Form(ITypeSymbol type, string place)
    {
        string name = type.WithNullableAnnotation(NullableAnnotation.None).ToDisplayString();
        switch (name)
        {
            case "uint" or "ulong" or "string" or "byte[]" or "bool" or "float"
                or "System.Collections.BitArray" or "System.Collections.Specialized.BitVector32" or "NetWorkMsg.NetMsgBuffer"
                or "System.Collections.Generic.List<uint>" or "System.Collections.Generic.List<ulong>"
                or "System.Collections.Generic.List<string>":
                return ($"stream.Write({place});", $"stream.Read(out {place});", name == "float" ? 4 : 1);
            case "System.Collections.Generic.List<int>":
                return ($"stream.WriteIsAsUs({place});", $"stream.ReadUsAsIs(out {place});", 1);
            case "int" or "short":
                return Number("uint");
            case "long":
                return Number("ulong");
        }
        if (type.TypeKind == TypeKind.Enum) return Number("uint");
        if (type is not INamedTypeSymbol named) return Unknown();
        if (named.OriginalDefinition.SpecialType == SpecialType.System_Nullable_T)
        {
            var record = (INamedTypeSymbol)named.TypeArguments[0];
            string readRecord = $"var record = {Blank(record)}; record.UnPack(ref stream); {place} = record;";
            return ($"stream.Write({place}.HasValue); if ({place} is {{ }} has{Name}) has{Name}.Pack(ref stream, true);",
                $"{{ {place} = null; stream.Read(out bool has); if (has) {{ {readRecord} }} }}", 1);
        }
        if (named.Name == "List")
        {
            var element = named.TypeArguments[0];
            var (write, read, least) = Form(element, "item");
            string items = $"global::System.Runtime.InteropServices.CollectionsMarshal.AsSpan({place})";
            string readItem = $"{Display(element)} item; {read} {place}.Add(item);";
            return ($"stream.Write((uint){place}.Count); foreach (var item in {items}) {{ {write} }}",
                $"{{ int count = stream.ReadCount({least}); {place} = new(count); for (; count > 0; count--) {{ {readItem} }} }}", 1);
        }
        if (!IsChild(named) && !Has(named, "RecordAttribute")) return Unknown();
        string blank = IsChild(named) ? $"{Display(FamilyOf(named))}.New(ref stream)" : Blank(named);
        return type.NullableAnnotation == NullableAnnotation.Annotated
            ? ($"stream.Write({place} is not null); {place}?.Pack(ref stream, true);",
                $"{{ stream.Read(out bool has); {place} = has ? {blank} : null; {place}?.UnPack(ref stream); }}", 1)
            : ($"{place}.Pack(ref stream, true);", $"{place} = {blank}; {place}.UnPack(ref stream);",
                IsChild(named) ? 1 : Of(named).Sum(f => f.Least));

        (string, string, int) Number(string wire) =>
            ($"stream.Write(({wire}){place});", $"{{ stream.Read(out {wire} number); {place} = ({Display(type)})number; }}", 1);

        (string, string, int) Unknown()
        {
            Problem = $"{name} has no form on the wire";
            return ("", "", 1);
        }
    }

    static string EmptyOf(ITypeSymbol type) =>
        type.IsValueType || type.NullableAnnotation == NullableAnnotation.Annotated ? "default"
        : type.SpecialType == SpecialType.System_String ? "\"\""
        : type is IArrayTypeSymbol || type.Name == "List" ? "[]"
        : type.Name == "BitArray" ? "new global::System.Collections.BitArray(0)"
        : $"new {Display(type)}()";
}
