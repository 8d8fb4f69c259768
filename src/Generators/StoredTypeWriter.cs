using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Kelvarin.Generators;

/// <summary>Writes the generated half of one type.</summary>
sealed class StoredTypeWriter(INamedTypeSymbol type, TypeDeclarationSyntax node)
{
    public const string Data = "global::Kelvarin.Data";
    public const string Hidden =
        "[global::System.ComponentModel.EditorBrowsable(global::System.ComponentModel.EditorBrowsableState.Never)]";
    public const string Services = "global::System.Runtime.CompilerServices";

    readonly string _name = type.ToDisplayString(StoredSymbols.Full);
    readonly INamedTypeSymbol? _base = StoredSymbols.IsStored(type.BaseType) ? type.BaseType : null;
    readonly StringBuilder _accessors = new();

    sealed class Member
    {
        public string Code = "", Name = "", Type = "";
        public string[] Aliases = [];
        public StoredShape Shape = new();

        /// <summary>The member can't be passed by reference: a property or a readonly field.</summary>
        public bool IsIndirect;

        /// <summary>The generated method that sets it, where the language wouldn't allow it.</summary>
        public string? Setter;

        /// <summary>The generated accessor for a property's backing field, which bypasses the setter.</summary>
        public string? Behind;

        public string Of(string self) => Behind is null ? $"{self}.{Code}" : $"{Behind}({self})";
        public string Set(string value) => Setter is null ? $"{Of("this")} = {value}" : $"{Setter}({value})";
    }

    public StoredModel Write()
    {
        var (name, aliases) = StoredSymbols.NameOf(type);
        var model = new StoredModel
        {
            Aliases = string.Join(",", aliases),
            File = StoredSymbols.RuntimeName(type).Replace('+', '.').Replace('`', '_'),
        };
        var members = new List<Member>();
        foreach (var symbol in MarkedMembers())
        {
            if (Describe(symbol, members.Count) is { } member) members.Add(member);
            else return Wrong($"{((symbol as IFieldSymbol)?.AssociatedSymbol ?? symbol).Name}|{Fault(symbol)}", symbol.Locations[0]);
        }
        bool writesCode = members.Count > 0 || _base is null;
        if (writesCode && Containing().Concat([node]).Any(t => !t.Modifiers.Any(SyntaxKind.PartialKeyword)))
            return Wrong($"{type.Name}|its declaration, and that of every type around it, must be partial", node.Identifier.GetLocation());
        if (writesCode) model.Source = Source(members);
        if (type.IsGenericType || Containing().Any(t => t.TypeParameterList is not null)) return model;

        if (!StoredSymbols.IsReachable(type))
            return Wrong($"{type.Name}|it is private: make it internal, so that it can be created from stored data",
                node.Identifier.GetLocation());
        model.Name = name;
        model.TypeKey = name == type.Name ? "" : StoredSymbols.RuntimeName(type);
        model.Entry = $"{Data}.StoredType.Describe<{_name}>(\"{name}\", {Creation()})";
        model.Place = StoredPlace.Of(node.Identifier.GetLocation());
        return model;
    }

    static StoredModel Wrong(string error, Location place) => new() { Error = error, Place = StoredPlace.Of(place) };

    IEnumerable<TypeDeclarationSyntax> Containing() => node.Ancestors().OfType<TypeDeclarationSyntax>();

    /// <summary>In the order of declaration; for a marked record its constructor's parameters come first.</summary>
    IEnumerable<ISymbol> MarkedMembers()
    {
        var parameters = StoredSymbols.IsMarked(type) && type.IsRecord ? PrimaryParameters() : [];
        return parameters.SelectMany(p => type.GetMembers(p.Name).OfType<IPropertySymbol>())
            .Concat(type.GetMembers().Where(m => m is IFieldSymbol or IPropertySymbol && StoredSymbols.IsMarked(m)))
            .Distinct(SymbolEqualityComparer.Default)!;
    }

    IEnumerable<IParameterSymbol> PrimaryParameters() =>
        type.InstanceConstructors.FirstOrDefault(c =>
            c.DeclaringSyntaxReferences.Any(r => r.GetSyntax() is RecordDeclarationSyntax))?.Parameters ?? [];

    static string Fault(ISymbol symbol) => symbol switch
    {
        { IsStatic: true } => "it is static",
        IPropertySymbol { GetMethod: null } or IPropertySymbol { SetMethod: null } => "it needs a getter and a setter",
        _ => "values of its type can't be stored. "
            + "Stored are plain values, arrays, List, HashSet, Dictionary, references, and types with [Stored] members",
    };

    Member? Describe(ISymbol symbol, int number)
    {
        var of = symbol is IFieldSymbol field ? field.Type : ((IPropertySymbol)symbol).Type;
        if (symbol is IFieldSymbol { AssociatedSymbol: IPropertySymbol property, IsStatic: false } behind)
            return DescribeBehind(behind, property, number);
        if (symbol.IsStatic || symbol is IPropertySymbol { GetMethod: null } or IPropertySymbol { SetMethod: null }
            || StoredShape.Of(of) is not { } shape)
        {
            return null;
        }
        var (name, aliases) = StoredSymbols.NameOf(symbol);
        var member = new Member
        {
            Code = "@" + symbol.Name,
            Name = name,
            Aliases = aliases,
            Shape = shape,
            Type = of.ToDisplayString(StoredSymbols.Full),
            IsIndirect = symbol is IPropertySymbol or IFieldSymbol { IsReadOnly: true },
        };
        if (symbol is IFieldSymbol { IsReadOnly: true } or IPropertySymbol { SetMethod.IsInitOnly: true })
        {
            member.Setter = $"SetStored{number}";
            _accessors.Append(SetterOf(symbol, member.Type, number));
        }
        return member;
    }

    string SetterOf(ISymbol symbol, string of, int number)
    {
        var (self, instance) = type.IsValueType ? ("ref " + _name, $"ref {Services}.Unsafe.AsRef(in this)") : (_name, "this");
        return symbol is IFieldSymbol
            ? $"""
                  {Accessor("Field", symbol.Name)}
                  static extern ref {of} ReachStored{number}({self} self);
                  void SetStored{number}({of} value) => ReachStored{number}({instance}) = value;

              """
            : $"""
                  {Accessor("Method", "set_" + symbol.Name)}
                  static extern void ReachStored{number}({self} self, {of} value);
                  void SetStored{number}({of} value) => ReachStored{number}({instance}, value);

              """;
    }

    Member? DescribeBehind(IFieldSymbol field, IPropertySymbol property, int number)
    {
        if (type.IsValueType || StoredShape.Of(field.Type) is not { } shape) return null;
        string of = field.Type.ToDisplayString(StoredSymbols.Full), method = $"ReachStored{number}";
        _accessors.Append($"    {Accessor("Field", field.Name)}\n    static extern ref {of} {method}({_name} self);\n");
        var (name, aliases) = StoredSymbols.NameOf(field);
        return new() { Name = name == field.Name ? property.Name : name, Aliases = aliases, Shape = shape, Type = of, Behind = method };
    }

    static string Accessor(string kind, string name) =>
        $"[{Services}.UnsafeAccessor({Services}.UnsafeAccessorKind.{kind}, Name = \"{name}\")]";

    /// <summary>How the catalogue makes an object; "new!" stands for a constructor that only generated code may call.</summary>
    string Creation()
    {
        if (type.IsAbstract) return "null";
        if (type.IsValueType) return $"static () => global::System.Activator.CreateInstance<{_name}>()";
        if (StoredSymbols.IsMarked(type) && type.IsRecord && PrimaryParameters().ToList() is { Count: > 0 } parameters)
        {
            var arguments = parameters.Select(p => $"default({p.Type.ToDisplayString(StoredSymbols.Full)})");
            return $"static () => new {_name}({string.Join(", ", arguments)})";
        }
        if (type.InstanceConstructors.FirstOrDefault(c => c.Parameters.IsEmpty) is not { } constructor) return "null";
        bool wantsMembers = false;
        for (var at = type; at is not null; at = at.BaseType)
            wantsMembers |= at.GetMembers().Any(m => m is IFieldSymbol { IsRequired: true } or IPropertySymbol { IsRequired: true });
        return constructor.DeclaredAccessibility is Accessibility.Public or Accessibility.Internal or Accessibility.ProtectedOrInternal
            && !wantsMembers
            ? $"static () => new {_name}()" : $"new!{_name}";
    }

    string Source(List<Member> members)
    {
        var code = new StringBuilder("// <auto-generated/>\n#nullable disable\n#pragma warning disable\n");
        if (!type.ContainingNamespace.IsGlobalNamespace) code.Append($"namespace {type.ContainingNamespace.ToDisplayString()};\n");
        foreach (var outer in StoredSymbols.Containers(type)) code.Append($"partial {Keyword(outer)} {Short(outer)}\n{{\n");
        string interfaces = _base is null ? $"{Data}.IStored, {Data}.IStoredShape" : $"{Data}.IStoredShape";
        code.Append($"partial {Keyword(type)} {Short(type)} : {interfaces}\n{{\n");

        string from = _base?.ToDisplayString(StoredSymbols.Full) ?? "";
        string Inherited(string what) => _base is null ? "" : $"{Data}.IStoredShape.{what}Of<{from}>()";
        string Joined(string what, string own) => _base is null ? $"\"{own}\"" : $"{Inherited(what)} + \"{own}\"";
        string layout = string.Concat(members.Select(m => $"{m.Name}:{m.Shape.Kind},"));
        string aliases = string.Concat(members.SelectMany(m => m.Aliases.Select(a => $"{a}={m.Name},")));
        string inheritedTypes = _base is null ? "" : $".. {Inherited("MemberTypes")}, ";
        string types = string.Join(", ", members.Select(m => $"typeof({m.Type})"));
        code.Append($"    static string {Data}.IStoredShape.Layout => {Joined("Layout", layout)};\n");
        code.Append($"    static string {Data}.IStoredShape.Aliases => {Joined("Aliases", aliases)};\n");
        code.Append($"    static global::System.Type[] {Data}.IStoredShape.MemberTypes() => [{inheritedTypes}{types}];\n");

        if (_base is null)
        {
            code.Append($"    void {Data}.IStored.Read({Data}.StoredReader r) => ReadStored(r);\n");
            code.Append($"    int {Data}.IStored.Read(int i, {Data}.StoredReader r) => ReadStored(i, r);\n");
            code.Append($"    void {Data}.IStored.Write({Data}.StoredWriter w) => WriteStored(w);\n");
            code.Append($"    void {Data}.IStored.CopyFrom(object s, {Data}.StoredCopy c) => CopyStored(s, c);\n");
            code.Append($"    int {Data}.IStored.Access(int i, {Data}.StoredAccess a) => AccessStored(i, a);\n");
        }
        bool isLive = StoredSymbols.IsReference(type);
        Method(code, "void ReadStored", "", $"{Data}.StoredReader r", members.Select((m, i) => Read(m, i, isLive)));
        Method(code, "int ReadStored", "i", $"{Data}.StoredReader r", members.Select((m, i) => Read(m, i, isLive)));
        Method(code, "void WriteStored", "", $"{Data}.StoredWriter w", members.Select(m => m.Shape.Write(m.Of("this")) + ";"));
        Method(code, "void CopyStored", "", $"object s, {Data}.StoredCopy c", members.Select(m =>
            m.Set(m.Shape.IsPlain ? m.Of($"(({_name})s)") : m.Shape.Copy(m.Of($"(({_name})s)"))) + ";"));
        Method(code, "int AccessStored", "i", $"{Data}.StoredAccess a", members.Select((m, i) =>
            m.IsIndirect
                ? $"{{ var v{i} = {m.Of("this")}; if (a.Member(ref v{i})) {m.Set($"v{i}")}; }}"
                : $"a.Member(ref {m.Of("this")});"));
        code.Append(_accessors).Append("}\n");
        foreach (var _ in StoredSymbols.Containers(type)) code.Append("}\n");
        return code.ToString();
    }

    /// <summary>An absent list of objects leaves a live object's own default; in plain records it is read as absent.</summary>
    static string Read(Member member, int index, bool isLive) =>
        isLive && member.Shape.HoldsObjects && member.Shape.Kind[0] == '['
            ? $"if ({member.Shape.Read} is {{ }} v{index}) {member.Set($"v{index}")};"
            : member.Set(member.Shape.Read) + ";";

    /// <summary>
    /// Writes a method over all members. With an index it handles only that member, and returns the index minus the members skipped.
    /// </summary>
    void Method(StringBuilder code, string head, string index, string parameters, IEnumerable<string> lines)
    {
        string how = _base is not null ? "protected override " : type.IsValueType || type.IsSealed ? "" : "protected virtual ";
        string name = head.Substring(head.IndexOf(' ') + 1);
        string arguments = string.Join(
            ", ", parameters.Split([", "], System.StringSplitOptions.None).Select(p => p.Substring(p.LastIndexOf(' ') + 1)));
        code.Append($"    {Hidden}\n    {how}{head}({(index == "" ? "" : "int i, ")}{parameters})\n    {{\n");
        if (index == "")
        {
            if (_base is not null) code.Append($"        base.{name}({arguments});\n");
            foreach (string line in lines) code.Append($"        {line}\n");
        }
        else
        {
            if (_base is not null) code.Append($"        i = base.{name}(i, {arguments});\n");
            int count = 0;
            code.Append("        switch (i)\n        {\n");
            foreach (string line in lines) code.Append($"            case {count++}: {line} break;\n");
            code.Append($"        }}\n        return i - {count};\n");
        }
        code.Append("    }\n");
    }

    static string Keyword(INamedTypeSymbol of) => (of.IsRecord ? "record " : "") + (of.IsValueType ? "struct" : "class");

    static string Short(INamedTypeSymbol of) =>
        "@" + of.Name + (of.TypeParameters.IsEmpty ? "" : $"<{string.Join(", ", of.TypeParameters.Select(p => p.Name))}>");
}
