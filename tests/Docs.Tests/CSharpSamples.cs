using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text;
using Kelvarin.Generators;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Kelvarin.Docs.Tests;

/// <summary>Compiles a page's C# samples against the game's assemblies, with the source generators.</summary>
static class CSharpSamples
{
    static readonly CSharpParseOptions ParseOptions = new(LanguageVersion.CSharp14);

    static readonly string[] ImplicitUsings =
        ["System", "System.Collections.Generic", "System.IO", "System.Linq", "System.Threading", "System.Threading.Tasks"];

    public static readonly MetadataReference[] References =
    [
        .. ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator)
            .Where(path => path != typeof(CSharpSamples).Assembly.Location)
            .Select(path => MetadataReference.CreateFromFile(path)),
    ];

    /// <summary>Returns the errors. With <paramref name="load"/>, the samples' stored types become available to templates.</summary>
    public static IEnumerable<string> Compile(Page page, bool load)
    {
        var samples = page.Samples("csharp").ToList();
        if (samples.Count == 0) return [];

        var trees = samples.Select((sample, i) =>
        {
            bool isLastOfProject = i == samples.Count - 1 || samples[i + 1].Project != sample.Project;
            return CSharpSyntaxTree.ParseText(ToFile(page, sample, withGivenTypes: isLastOfProject), ParseOptions);
        });
        var options = new CSharpCompilationOptions(
            OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true, nullableContextOptions: NullableContextOptions.Enable);
        CSharpGeneratorDriver.Create(Generators(), parseOptions: ParseOptions).RunGeneratorsAndUpdateCompilation(
            CSharpCompilation.Create("Kelvarin.Samples", trees, References, options), out var compilation, out var generated);

        using var image = new MemoryStream();
        var result = compilation.Emit(image);
        if (result.Success && load) RuntimeHelpers.RunModuleConstructor(Assembly.Load(image.ToArray()).ManifestModule.ModuleHandle);
        return generated.Concat(result.Diagnostics).Where(d => d.Severity == DiagnosticSeverity.Error).Select(d => d.ToString());
    }

    static IEnumerable<ISourceGenerator> Generators() =>
        typeof(StoredGenerator).Assembly.GetTypes()
            .Where(type => type.IsAssignableTo(typeof(IIncrementalGenerator)))
            .Select(type => ((IIncrementalGenerator)Activator.CreateInstance(type)!).AsSourceGenerator());

    /// <summary>Completes a sample: types stay as they are, members go into a class, and statements into an async method of it.</summary>
    static string ToFile(Page page, Sample sample, bool withGivenTypes)
    {
        StringBuilder usings = new(UsingsOf(sample.Project)), types = new(), members = new(), statements = new();
        var whole = SyntaxFactory.ParseCompilationUnit(sample.Code, options: ParseOptions);
        if (whole.Members.Any(member => member is BaseNamespaceDeclarationSyntax))
            return $"{usings}#line {sample.Line} \"{page.File}\"\n{sample.Code}";

        Distribute(sample.Given, 1, $"{page.File} (given)", isGiven: true);
        Distribute(sample.Code, sample.Line, page.File, isGiven: false);
        string baseClass = sample.BaseClass != "" ? sample.BaseClass : sample.Project switch
        {
            "Game" => "Widget",
            "Server" => "Module",
            _ => "object",
        };
        return $$"""
            {{usings}}
            namespace Kelvarin.{{sample.Project}};
            {{types}}
            abstract partial class {{page.Identifier}}_{{sample.Line}} : {{baseClass}}
            {
            {{members}}
            async Task RunSample()
            {
            {{statements}}
            }
            }
            """;

        void Distribute(string code, int firstLine, string file, bool isGiven)
        {
            var script = SyntaxFactory.ParseCompilationUnit(code, options: ParseOptions.WithKind(SourceCodeKind.Script));
            foreach (var node in script.ChildNodes())
            {
                var target = node switch
                {
                    UsingDirectiveSyntax => usings,
                    BaseTypeDeclarationSyntax => isGiven && !withGivenTypes ? null : types,
                    GlobalStatementSyntax => statements,
                    FieldDeclarationSyntax field when !isGiven && IsLocal(field) => statements,
                    _ => members,
                };
                int line = firstLine + code.AsSpan(0, node.SpanStart).Count('\n');
                target?.Append($"#line {line} \"{file}\"\n{node}\n");
            }
        }
    }

    /// <summary>A script parses local variables as fields; real fields have an attribute, a modifier or a leading underscore.</summary>
    static bool IsLocal(FieldDeclarationSyntax field) =>
        field is { AttributeLists: [], Modifiers: [] } && !field.Declaration.Variables[0].Identifier.Text.StartsWith('_');

    /// <summary>The project's global usings, or the game's if it has none.</summary>
    static string UsingsOf(string project)
    {
        string file = new[] { project, "Game" }.Select(name => Path.Combine(Page.Root, "src", name, "GlobalUsings.cs")).First(File.Exists);
        return string.Concat(ImplicitUsings.Select(name => $"using {name};\n")) + File.ReadAllText(file).Replace("global using", "using");
    }
}
