using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Kelvarin.Generators;

static class StoredRules
{
    static readonly DiagnosticDescriptor NotStorable =
        new("KEL001", "Can't be stored", "{0} can't be stored: {1}", "Stored", DiagnosticSeverity.Error, isEnabledByDefault: true);

    /// <summary>The error is "name|reason".</summary>
    public static Diagnostic ToDiagnostic(string error, StoredPlace place) =>
        Diagnostic.Create(NotStorable, place.ToLocation(), error.Split(['|'], 2));
}

/// <summary>
/// Content sets stored members, which the compiler can't see: it would call them unset, unused or better read-only.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class StoredSuppressor : DiagnosticSuppressor
{
    static readonly string[] Ids = ["CS8618", "CS9264", "CS0649", "CS0169", "CS0414", "IDE0044", "IDE0051", "IDE0052"];

    static readonly ImmutableArray<SuppressionDescriptor> Rules =
        [.. Ids.Select(id => new SuppressionDescriptor("KEL" + id, id, "Stored members are set by content"))];

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions => Rules;

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
        {
            // For a constructor that leaves the member unset, the warning is on the constructor and the member is an additional location.
            var place = diagnostic.AdditionalLocations.FirstOrDefault() ?? diagnostic.Location;
            if (place.SourceTree is not { } tree) continue;
            var node = tree.GetRoot(context.CancellationToken).FindNode(place.SourceSpan);
            SyntaxNode? declaration = node.FirstAncestorOrSelf<VariableDeclaratorSyntax>();
            declaration ??= node.FirstAncestorOrSelf<PropertyDeclarationSyntax>();
            declaration ??= node.FirstAncestorOrSelf<FieldDeclarationSyntax>()?.Declaration.Variables[0];
            if (declaration is not null && context.GetSemanticModel(tree).GetDeclaredSymbol(declaration) is { } member
                && (StoredSymbols.IsMarked(member) || IsMarkedBehind(member)))
                context.ReportSuppression(Suppression.Create(Rules.First(r => r.SuppressedDiagnosticId == diagnostic.Id), diagnostic));
        }
    }

    static bool IsMarkedBehind(ISymbol member) =>
        member is IPropertySymbol && member.ContainingType.GetMembers().OfType<IFieldSymbol>().Any(f =>
            SymbolEqualityComparer.Default.Equals(f.AssociatedSymbol, member) && StoredSymbols.IsMarked(f));
}
