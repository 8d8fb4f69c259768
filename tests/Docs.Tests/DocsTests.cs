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
    public void Links_lead_to_existing_files_and_sections() => AssertNone(
        from file in Page.AllFiles
        from link in new Page(file).Links
        where !Path.Exists(Path.Combine(Page.Root, link.File)) || link.Anchor != "" && !new Page(link.File).Anchors.Contains(link.Anchor)
        select $"{file}: there is no {link.File}#{link.Anchor}");

    [Fact]
    public void Excerpts_match_their_files() => AssertNone(
        from file in Page.AllFiles
        from excerpt in new Page(file).Excerpts
        let source = File.ReadAllText(Path.Combine(Page.Root, excerpt.Source))
        where !Unindent(source).Contains(Unindent(excerpt.Code))
        select $"{file}: {excerpt.Source} has changed; copy it again to the block that starts with: {excerpt.Code.Split('\n')[0]}");

    static string Unindent(string code) => string.Join('\n', code.Split('\n').Select(line => line.Trim()));

    static void AssertNone(IEnumerable<string> problems)
    {
        string text = string.Join('\n', problems);
        Assert.True(text == "", text);
    }
}
