using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;

namespace Kelvarin.Generators;

/// <summary>
/// One declared message or record with its generated source. Compared by value, so that unchanged ones are not regenerated.
/// </summary>
record struct MessageSource(string Namespace, string Name, uint Id, string Family, string Blank, string Source)
{
    public const string Header = "#nullable enable\nusing NetWorkMsg;\n\n";

    public readonly string FullName => Namespace + "." + Name;

    /// <summary>The module is the last part of the namespace.</summary>
    public readonly string Module => Namespace.Substring(Namespace.LastIndexOf('.') + 1);

    public static MessageSource Of(INamedTypeSymbol type, AttributeData attribute)
    {
        uint id = attribute.ConstructorArguments.Length > 0 ? (uint)attribute.ConstructorArguments[0].Value! : 0;
        string space = type.ContainingNamespace.ToDisplayString();
        var root = MessageField.IsChild(type) ? MessageField.FamilyOf(type) : null;
        return new(space, type.Name, id, root is null ? "" : root.ToDisplayString(),
            MessageField.Blank(type), Write(type, attribute, id, space, root));
    }

    static string Write(INamedTypeSymbol type, AttributeData attribute, uint id, string space, INamedTypeSymbol? root)
    {
        var all = MessageField.Of(type);
        var inherited = root is null || IsRoot() ? [] : new HashSet<string>(MessageField.Of(type.BaseType!).Select(f => f.Name));
        string role = attribute.AttributeClass!.Name;
        bool request = role == "RequestAttribute", reply = role == "ReplyAttribute";
        string bases = request && attribute.AttributeClass.IsGenericType
            ? $"IServerCallbackable<{MessageField.Display(attribute.AttributeClass.TypeArguments[0])}>, IUnPackable"
            : request ? "IIdPackable, IUnPackable"
            : reply ? "IIdUnPackable"
            : "IPackable, IUnPackable";

        var text = new StringBuilder(Header);
        foreach (var field in all)
            if (field.Problem is { } problem) text.AppendLine($"#error {type.ToDisplayString()}.{field.Name}: {problem}");
        string kind = type.IsValueType ? "partial struct" : IsRoot() ? "partial class" : "sealed partial class";
        text.AppendLine($"namespace {space};\n\n{kind} {type.Name} : {bases}\n{{");
        foreach (var field in all.Where(f => !inherited.Contains(f.Name)))
            text.AppendLine($"    public {field.Type} {field.Name} = {field.Name};");
        if (all.Count > 0) text.AppendLine($"\n    public {type.Name}() : this({string.Join(", ", all.Select(f => f.Empty))}) {{ }}");

        if (reply) text.AppendLine($"\n    public const uint Sid = {id};\n    public uint UnPackableId => Sid;");
        if (request) text.AppendLine($"\n    public uint PackableId => {id};");
        if (request && attribute.AttributeClass.IsGenericType)
            text.AppendLine($"    public uint UnPackableId => {MessageField.Display(attribute.AttributeClass.TypeArguments[0])}.Sid;");

        string slot = root is null ? type.IsValueType ? "readonly " : "" : IsRoot() ? "virtual " : "override ";
        text.AppendLine($"\n    public {slot}void Pack(ref PackStream stream, bool packChildId)\n    {{");
        if (request || reply) text.AppendLine($"        stream.Write({id}u);");
        if (root is not null) text.AppendLine($"        {(IsRoot() ? "if (packChildId) " : "")}stream.Write({id}u);");
        foreach (var field in all) text.AppendLine("        " + field.Write);
        text.AppendLine($"    }}\n\n    public {slot.Replace("readonly ", "")}void UnPack(ref UnPackStream stream)\n    {{");
        foreach (var field in all) text.AppendLine("        " + field.Read);
        text.AppendLine("    }\n}");
        return text.ToString();

        bool IsRoot() => SymbolEqualityComparer.Default.Equals(root, type);
    }
}
