using Kelvarin.Content;

const string usage = """
    Kelvarin.Content build                                               compiles all content
    Kelvarin.Content preview NAME [--shot FILE.png] [--boxes] [--tree]   shows one template or scene
    Kelvarin.Content content art [NAME] [SHEET.png]                      draws pictures side by side
      --content DIR   the sources; "content" here unless told
    """;

if (args is [var art, "art", .. var rest]) return ContactSheet.Run(new ContentFolder(art), rest);
var options = CommandLine.Parse(args, "--content", "--shot", "--width", "--out", "--feed", "--since");
string folder = options["--content"] ?? "content";
if (options.Words is ["preview", var name])
{
    return new PreviewWindow(new PreviewOptions(Path.GetFullPath(folder), name)
    {
        Shot = options["--shot"],
        Width = int.Parse(options["--width"] ?? "720"),
        Boxes = options.Has("--boxes"),
        Tree = options.Has("--tree"),
    }).Run();
}
Console.Error.WriteLine(usage);
return 2;
