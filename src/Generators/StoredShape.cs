using System;
using Microsoft.CodeAnalysis;

namespace Kelvarin.Generators;

/// <summary>
/// The code for values of one type: its kind, as it stands between the quotes of a text, and expressions that read it from <c>r</c>,
/// write it to <c>w</c> and copy it with <c>c</c>.
/// </summary>
sealed class StoredShape
{
    public string Kind = "";
    public string Read = "";
    public Func<string, string> Write = v => v;
    public Func<string, string> Copy = v => v;

    /// <summary>Copied by assignment.</summary>
    public bool IsPlain;

    /// <summary>Its memory layout equals its stored form, so arrays of it are copied as a block.</summary>
    public bool IsBlock;

    /// <summary>An array or list of objects or references: absent in stored data means "leave the default" for live objects.</summary>
    public bool HoldsObjects;

    public static StoredShape? Of(ITypeSymbol type)
    {
        string name = type.ToDisplayString(StoredSymbols.Full);
        if (type is ITypeParameterSymbol)
            return new()
            {
                Kind = $"\" + {StoredTypeWriter.Data}.IStoredShape.KindOf<{name}>() + \"",
                Read = $"r.Any<{name}>()",
                Write = v => $"w.Any<{name}>({v})",
                Copy = v => $"c.Any<{name}>({v})",
            };
        if (type.TypeKind == TypeKind.Enum)
        {
            string number = ((INamedTypeSymbol)type).EnumUnderlyingType!.ToDisplayString();
            return new()
            {
                Kind = Letter(number)!,
                Read = $"({name})r.Raw<{number}>()",
                Write = v => $"w.Raw(({number}){v})",
                IsPlain = true,
                IsBlock = true,
            };
        }
        if (type is IArrayTypeSymbol { Rank: 1 } array) return Sequence(array.ElementType, "Array", name);
        if (type is INamedTypeSymbol { IsGenericType: true } generic
            && generic.ContainingNamespace.ToDisplayString() is "System.Collections.Generic" or "System")
        {
            var first = generic.TypeArguments[0];
            switch (generic.MetadataName)
            {
                case "Nullable`1": return Optional(first);
                case "List`1": return Sequence(first, "List", name);
                case "HashSet`1": return Sequence(first, "Set", name);
                case "Dictionary`2": return Map(first, generic.TypeArguments[1]);
            }
        }
        return Plain(type) ?? Object(type, name);
    }

    static StoredShape? Plain(ITypeSymbol type)
    {
        string name = type.ToDisplayString();
        if (type.SpecialType == SpecialType.System_String)
            return new() { Kind = "s", Read = "r.Text()", Write = v => $"w.Text({v})", IsPlain = true };
        if (Letter(name) is not { } letter) return null;
        return name switch
        {
            "bool" => new() { Kind = letter, Read = "r.Bool()", Write = v => $"w.Raw({v})", IsPlain = true, IsBlock = true },
            "decimal" => new() { Kind = letter, Read = "r.Decimal()", Write = v => $"w.Raw({v})", IsPlain = true },
            "System.DateTime" => new() { Kind = letter, Read = "r.Time()", Write = v => $"w.Time({v})", IsPlain = true },
            _ => new()
            {
                Kind = letter,
                Read = $"r.Raw<{type.ToDisplayString(StoredSymbols.Full)}>()",
                Write = v => $"w.Raw({v})",
                IsPlain = true,
                IsBlock = true,
            },
        };
    }

    static string? Letter(string type) => type switch
    {
        "bool" => "t",
        "sbyte" => "b",
        "byte" => "B",
        "short" => "h",
        "ushort" => "H",
        "char" => "c",
        "int" => "i",
        "uint" => "I",
        "long" => "l",
        "ulong" => "L",
        "float" => "f",
        "double" => "d",
        "decimal" => "m",
        "System.DateTime" => "T",
        "System.TimeSpan" => "D",
        "System.Guid" => "G",
        "System.Numerics.Vector2" => "2",
        "System.Numerics.Vector3" => "3",
        "System.Numerics.Vector4" => "4",
        "System.Numerics.Quaternion" => "q",
        "System.Numerics.Matrix4x4" => "M",
        "Kelvarin.Data.Color" => "C",
        "Kelvarin.Data.Rect" => "R",
        _ => null,
    };

    static StoredShape? Object(ITypeSymbol type, string name)
    {
        if (StoredSymbols.IsReference(type))
            return new()
            {
                Kind = "r",
                Read = $"r.Reference<{name}>()",
                Write = v => $"w.Reference({v})",
                Copy = v => $"c.Reference({v})",
                HoldsObjects = true,
            };
        bool isStored = StoredSymbols.IsStored(type);
        if (!isStored && type.TypeKind != TypeKind.Interface && type.SpecialType != SpecialType.System_Object) return null;
        if (type is INamedTypeSymbol { IsGenericType: true, IsAbstract: false, TypeKind: not TypeKind.Interface }) return null;
        string of = isStored && type is not INamedTypeSymbol { IsGenericType: true } ? $"<{StoredSymbols.NameOf(type).Name}>" : "";
        return type.IsValueType
            ? new()
            {
                Kind = "v" + of,
                Read = $"r.Struct<{name}>()",
                Write = v => $"w.Struct({v})",
                Copy = v => $"c.Struct({v})",
                HoldsObjects = true,
            }
            : new()
            {
                Kind = "o" + of,
                Read = $"r.Object<{name}>()",
                Write = v => $"w.Object({v})",
                Copy = v => $"c.Object({v})",
                HoldsObjects = true,
            };
    }

    static StoredShape? Optional(ITypeSymbol type)
    {
        if (Of(type) is not { } one) return null;
        string name = type.ToDisplayString(StoredSymbols.Full);
        return new()
        {
            Kind = "?" + one.Kind,
            Read = $"r.Optional<{name}>(static r => {one.Read})",
            Write = v => $"w.Optional<{name}>({v}, static (w, v) => {one.Write("v")})",
            Copy = v => one.IsPlain ? v : $"c.Optional<{name}>({v}, static (c, v) => {one.Copy("v")})",
            IsPlain = one.IsPlain,
        };
    }

    static StoredShape? Sequence(ITypeSymbol type, string method, string sequence)
    {
        if (Of(type) is not { } one) return null;
        string name = type.ToDisplayString(StoredSymbols.Full);
        bool isBlock = one.IsBlock && method != "Set";
        return new()
        {
            Kind = "[" + one.Kind,
            Read = isBlock ? $"r.Raw{method}<{name}>()" : $"r.{method}<{name}>(static r => {one.Read})",
            Write = v => isBlock ? $"w.RawSequence<{name}>({v})" : $"w.Sequence<{name}>({v}, static (w, v) => {one.Write("v")})",
            Copy = v => one.IsPlain && method != "Set"
                ? $"{StoredTypeWriter.Data}.StoredCopy.Plain({v})"
                : $"c.{method}<{name}>({v}, static (c, v) => {one.Copy("v")})",
            HoldsObjects = one.HoldsObjects,
        };
    }

    static StoredShape? Map(ITypeSymbol key, ITypeSymbol value)
    {
        if (Of(key) is not { } k || Of(value) is not { } v) return null;
        string types = $"{key.ToDisplayString(StoredSymbols.Full)}, {value.ToDisplayString(StoredSymbols.Full)}";
        return new()
        {
            Kind = "{" + k.Kind + v.Kind,
            Read = $"r.Map<{types}>(static r => {k.Read}, static r => {v.Read})",
            Write = m => $"w.Map<{types}>({m}, static (w, v) => {k.Write("v")}, static (w, v) => {v.Write("v")})",
            Copy = m => $"c.Map<{types}>({m}, static (c, v) => {k.Copy("v")}, static (c, v) => {v.Copy("v")})",
        };
    }
}
