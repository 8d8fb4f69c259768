using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Kelvarin.Generators;

/// <summary>Enforces <c>max_line_length</c> of .editorconfig, which the formatter ignores. Multi-line strings are exempt.</summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class LineLengthAnalyzer : DiagnosticAnalyzer
{
    static readonly DiagnosticDescriptor TooLong = new(
        "KEL100", "Line too long", "The line has {0} columns; the limit is {1}", "Style", DiagnosticSeverity.Warning, true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => [TooLong];

    public override void Initialize(AnalysisContext context)
    {
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.EnableConcurrentExecution();
        context.RegisterSyntaxTreeAction(Analyze);
    }

    static void Analyze(SyntaxTreeAnalysisContext context)
    {
        var options = context.Options.AnalyzerConfigOptionsProvider.GetOptions(context.Tree);
        if (!options.TryGetValue("max_line_length", out string? setting) || !int.TryParse(setting, out int limit)) return;

        foreach (var line in context.Tree.GetText(context.CancellationToken).Lines)
        {
            if (line.Span.Length <= limit) continue;
            var excess = TextSpan.FromBounds(line.Start + limit, line.End);
            if (IsInMultiLineString(context.Tree.GetRoot(context.CancellationToken), excess.Start)) continue;
            context.ReportDiagnostic(Diagnostic.Create(TooLong, Location.Create(context.Tree, excess), line.Span.Length, limit));
        }
    }

    static bool IsInMultiLineString(SyntaxNode root, int position) =>
        root.FindToken(position).Parent!.AncestorsAndSelf().Any(node =>
            node is LiteralExpressionSyntax or InterpolatedStringExpressionSyntax
            && node.Span.Contains(position)
            && node.ToString().Contains('\n'));
}
