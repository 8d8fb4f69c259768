using Kelvarin.Generators;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Kelvarin.Docs.Tests;

public sealed class BaseHookTests
{
    [Theory]
    [InlineData("Frame", "protected override void OnEnable() { }", true)]
    [InlineData("AssetRootWidget", "protected override void OnDestroy() => base.OnDisable();", true)]
    [InlineData("Frame", "protected override void OnEnable() => base.OnEnable();", false)]
    [InlineData("Component", "protected override void OnWake() { }", false)]
    public async Task A_hook_that_skips_the_work_of_its_base_class_is_an_error(string baseClass, string hook, bool isError)
    {
        var cancel = TestContext.Current.CancellationToken;
        string code = $"using Kelvarin.Engine; using Kelvarin.Game; class Sample : {baseClass} {{ {hook} }}";
        var tree = CSharpSyntaxTree.ParseText(code, cancellationToken: cancel);
        var compilation = CSharpCompilation.Create("Sample", [tree], CSharpSamples.References);
        var found = await compilation.WithAnalyzers([new BaseHookAnalyzer()]).GetAnalyzerDiagnosticsAsync(cancel);
        Assert.Equal(isError, found.Any(diagnostic => diagnostic.Id == "KEL020"));
    }
}
