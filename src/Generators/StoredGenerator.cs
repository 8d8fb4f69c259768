using System.Collections.Immutable;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Kelvarin.Generators;

/// <summary>
/// Generates read, write, copy and describe methods for every type that has or inherits stored members, and a catalogue of these types by
/// name.
/// </summary>
[Generator]
public sealed class StoredGenerator : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var types = context.SyntaxProvider
            .CreateSyntaxProvider(static (node, _) => node is TypeDeclarationSyntax type && MayBeStored(type), static (c, stop) => Model(c))
            .Where(static model => (model.Name ?? model.Source ?? model.Error) is not null);

        context.RegisterSourceOutput(types, static (output, model) =>
        {
            if (model.Error is not null) output.ReportDiagnostic(StoredRules.ToDiagnostic(model.Error, model.Place));
            else if (model.Source is not null) output.AddSource(model.File + ".g.cs", model.Source);
        });

        var entries = types.Where(static model => model.Error is null && model.Entry is not null)
            .Select(static (model, _) => (Name: model.Name!, model.Aliases, TypeKey: model.TypeKey!, Entry: model.Entry!, model.Place))
            .Collect();
        var assemblies = context.CompilationProvider.Select(static (compilation, _) => StoredCatalogWriter.Neighbours(compilation));
        context.RegisterSourceOutput(entries.Combine(assemblies), static (output, both) =>
            StoredCatalogWriter.Write(output, both.Left, both.Right));
    }

    static bool MayBeStored(TypeDeclarationSyntax type) =>
        type is not InterfaceDeclarationSyntax && !type.Modifiers.Any(SyntaxKind.StaticKeyword) &&
        (type.BaseList is not null || type.AttributeLists.Count > 0 || type.Members.Any(m => m.AttributeLists.Count > 0));

    /// <summary>Holds only strings, so that an unrelated edit yields an equal model and regenerates nothing.</summary>
    static StoredModel Model(GeneratorSyntaxContext context)
    {
        var node = (TypeDeclarationSyntax)context.Node;
        if (context.SemanticModel.GetDeclaredSymbol(node) is not { } type || !StoredSymbols.IsStored(type)) return default;
        var parts = type.DeclaringSyntaxReferences.Select(r => r.GetSyntax()).OfType<TypeDeclarationSyntax>().Where(MayBeStored);
        return parts.First() == node ? new StoredTypeWriter(type, node).Write() : default;
    }
}
