using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Kelvarin.Generators;

/// <summary>Queries on types and members that the compiler's symbol API lacks.</summary>
static class StoredSymbols
{
    const string Home = "Kelvarin.Data";

    public static readonly SymbolDisplayFormat Full = SymbolDisplayFormat.FullyQualifiedFormat;

    public static AttributeData? Attribute(ISymbol symbol, string name) =>
        symbol.GetAttributes().FirstOrDefault(a =>
            a.AttributeClass?.Name == name && a.AttributeClass.ContainingNamespace.ToDisplayString() == Home);

    public static bool IsMarked(ISymbol symbol) => Attribute(symbol, "StoredAttribute") is not null;

    /// <summary>
    /// Has stored members, is marked itself or derives from such a type. Another assembly's private members can't be seen, but there the
    /// generated interface can.
    /// </summary>
    public static bool IsStored(ITypeSymbol? type)
    {
        for (; type is not null && type.SpecialType == SpecialType.None; type = type.BaseType)
            if (IsMarked(type) || type.GetMembers().Any(m => m is IFieldSymbol or IPropertySymbol && IsMarked(m))
                || Implements(type, "IStored"))
                return true;
        return false;
    }

    public static bool IsReference(ITypeSymbol type) => type.Name == "IStoredReference" || Implements(type, "IStoredReference");

    static bool Implements(ITypeSymbol type, string name) =>
        type.AllInterfaces.Any(i => i.Name == name && i.ContainingNamespace.ToDisplayString() == Home);

    /// <summary>The stored name and the former ones.</summary>
    public static (string Name, string[] Aliases) NameOf(ISymbol symbol)
    {
        if (Attribute(symbol, "StoredNameAttribute") is not { } given || given.ConstructorArguments.Length != 1) return (symbol.Name, []);
        var aliases = given.NamedArguments.Where(a => a.Key == "Aliases" && !a.Value.IsNull).SelectMany(a => a.Value.Values);
        return (given.ConstructorArguments[0].Value as string ?? symbol.Name, [.. aliases.Select(a => a.Value as string ?? "")]);
    }

    public static bool IsReachable(ITypeSymbol type)
    {
        for (var at = type; at is not null; at = at.ContainingType)
            if (at.DeclaredAccessibility is Accessibility.Private or Accessibility.Protected or Accessibility.ProtectedAndInternal
                || at is INamedTypeSymbol { IsFileLocal: true })
                return false;
        return true;
    }

    /// <summary>The name that reflection gives: a dot after namespaces, a plus after containing types.</summary>
    public static string RuntimeName(ITypeSymbol type) =>
        type.ContainingType is { } outer ? $"{RuntimeName(outer)}+{type.MetadataName}"
        : type.ContainingNamespace.IsGlobalNamespace ? type.MetadataName
        : $"{type.ContainingNamespace.ToDisplayString()}.{type.MetadataName}";

    public static IEnumerable<INamedTypeSymbol> Containers(INamedTypeSymbol type)
    {
        var outer = new Stack<INamedTypeSymbol>();
        for (var at = type.ContainingType; at is not null; at = at.ContainingType) outer.Push(at);
        return outer;
    }
}
