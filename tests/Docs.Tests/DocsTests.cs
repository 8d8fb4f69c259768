namespace Kelvarin.Docs.Tests;

public sealed class DocsTests(XmlSamples xml) : IClassFixture<XmlSamples>
{
    public static TheoryData<string> Pages => [.. Page.AllFiles];

    [Theory, MemberData(nameof(Pages))]
    public void Samples_compile_as_printed(string file)
    {
        var page = new Page(file);
        AssertNone(CSharpSamples.Compile(page, load: page.Samples("xml").Any()));
        AssertNone(xml.Compile(page));
    }

    [Fact]
    public void Links_lead_to_existing_files() => AssertNone(
        from file in Page.AllFiles
        from link in new Page(file).Links
        where !Path.Exists(Path.Combine(Page.Root, Path.GetDirectoryName(file)!, link))
        select $"{file}: {link} doesn't exist");

    static void AssertNone(IEnumerable<string> problems)
    {
        string text = string.Join('\n', problems);
        Assert.True(text == "", text);
    }
}
