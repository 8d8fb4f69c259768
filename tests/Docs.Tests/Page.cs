using System.Text.RegularExpressions;

namespace Kelvarin.Docs.Tests;

/// <summary>A fenced code block, with the settings from the HTML comments before it (see CONTRIBUTING.md).</summary>
/// <param name="Line">The line of the page on which the code starts.</param>
/// <param name="Given">Declarations that the sample uses but doesn't show.</param>
sealed record Sample(string Language, string Code, int Line, string Project, string BaseClass, string Given);

/// <summary>A fenced block that quotes a file of the repository, and so is compiled together with that file.</summary>
sealed record Excerpt(string Source, string Code);

/// <summary>A Markdown file of the repository.</summary>
sealed partial class Page(string file)
{
    public static string Root { get; } = FindRoot();

    public static IEnumerable<string> AllFiles =>
        Directory.EnumerateFiles(Root, "*.md")
            .Concat(Directory.EnumerateFiles(Path.Combine(Root, "docs"), "*.md", SearchOption.AllDirectories))
            .Select(path => Path.GetRelativePath(Root, path).Replace('\\', '/'))
            .Order();

    /// <summary>The path from the repository's root.</summary>
    public string File => file;

    /// <summary>The file's name as a C# identifier.</summary>
    public string Identifier => Regex.Replace(Path.ChangeExtension(file, null), @"\W", "_");

    string Text { get; } = System.IO.File.ReadAllText(Path.Combine(Root, file)).ReplaceLineEndings("\n");

    string Prose => BlockOrSetting().Replace(Text, "");

    /// <summary>
    /// The targets of links within the repository: a path from the repository's root, and a heading's anchor or an empty text.
    /// </summary>
    public IEnumerable<(string File, string Anchor)> Links =>
        from link in Link().Matches(Prose)
        let path = link.Groups["file"].Value
        let target = path == "" ? Path.Combine(Root, file) : Path.Combine(Root, Path.GetDirectoryName(file)!, path)
        select (Path.GetRelativePath(Root, target), link.Groups["anchor"].Value);

    /// <summary>The headings' anchors, as web pages of Markdown files have them.</summary>
    public IEnumerable<string> Anchors =>
        from heading in Heading().Matches(Prose)
        select Regex.Replace(heading.Groups[1].Value.ToLowerInvariant(), @"[^\w -]", "").Replace(' ', '-');

    public IEnumerable<Excerpt> Excerpts
    {
        get
        {
            var matches = BlockOrSetting().Matches(Text);
            return from pair in matches.Zip(matches.Skip(1))
                   where pair.First.Groups["setting"].Value == "from"
                   select new Excerpt(pair.First.Groups["value"].Value, pair.Second.Groups["code"].Value);
        }
    }

    public IEnumerable<Sample> Samples(string language)
    {
        string project = "Game", baseClass = "", given = "";
        bool isChecked = true;
        foreach (Match match in BlockOrSetting().Matches(Text))
        {
            string value = match.Groups["value"].Value;
            switch (match.Groups["setting"].Value)
            {
                case "project":
                    (project, given) = (value, "");
                    break;
                case "given":
                    given += value + "\n";
                    break;
                case "base":
                    baseClass = value;
                    break;
                case "unchecked" or "from":
                    isChecked = false;
                    break;
                default:
                    var code = match.Groups["code"];
                    int line = Text.AsSpan(0, code.Index).Count('\n') + 1;
                    if (isChecked && match.Groups["language"].Value == language)
                        yield return new(language, code.Value, line, project, baseClass, given);
                    (baseClass, isChecked) = ("", true);
                    break;
            }
        }
    }

    static string FindRoot()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!System.IO.File.Exists(Path.Combine(folder.FullName, "Kelvarin.slnx")))
            folder = folder.Parent ?? throw new DirectoryNotFoundException("The tests must run inside the repository");
        return folder.FullName;
    }

    [GeneratedRegex(
        @"^ *```(?<language>\w*)\n(?<code>.*?)^ *```|^ *<!-- *(?<setting>project|given|base|unchecked|from):\s*(?<value>.*?)\s*-->",
        RegexOptions.Multiline | RegexOptions.Singleline)]
    private static partial Regex BlockOrSetting();

    [GeneratedRegex(@"\]\((?<file>[\w./-]*)(?:#(?<anchor>[^)]*))?\)")]
    private static partial Regex Link();

    [GeneratedRegex("^#+ (.*)$", RegexOptions.Multiline)]
    private static partial Regex Heading();
}
