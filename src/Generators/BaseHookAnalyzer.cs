using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Kelvarin.Generators;

/// <summary>
/// Reports an override of a lifecycle hook that skips the work of its base class: a window that never joins the frame stack, a popup
/// that never releases its assets. The hooks of <c>Component</c> itself are empty and need no call.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class BaseHookAnalyzer : DiagnosticAnalyzer
{
    static readonly string[] Hooks = ["OnCreate", "OnWake", "OnEnable", "OnDisable", "OnDestroy"];

    static readonly DiagnosticDescriptor Rule = new(
        "KEL020", "Missing base call", "{0} must call base.{0}(), because {1} does work there", "Components",
        DiagnosticSeverity.Error, isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [Rule];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterSymbolAction(Check, SymbolKind.Method);
    }

    static void Check(SymbolAnalysisContext context)
    {
        var method = (IMethodSymbol)context.Symbol;
        if (!Hooks.Contains(method.Name) || method.OverriddenMethod is not { IsOverride: true, IsAbstract: false } inherited) return;
        bool callsBase = method.DeclaringSyntaxReferences
            .SelectMany(declaration => declaration.GetSyntax().DescendantNodes().OfType<MemberAccessExpressionSyntax>())
            .Any(access => access.Expression.IsKind(SyntaxKind.BaseExpression) && access.Name.Identifier.Text == method.Name);
        if (!callsBase) context.ReportDiagnostic(Diagnostic.Create(Rule, method.Locations[0], method.Name, inherited.ContainingType.Name));
    }
}
