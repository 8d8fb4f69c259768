/*
 * Runs one command of the content tool and returns its exit code. The art and sound commands are
 * matched on the raw arguments first; all others go through CommandLine, then the checks of the
 * folder and of --since, and then the first branch whose words match exactly. Anything left over
 * prints the usage. Here 2 stands for a wrong call or a window that can't open, and 1 for a failed
 * build.
 */
using System.Globalization;
using Kelvarin.Content;
using Kelvarin.Platform;

const string usage = """
    Kelvarin.Content build [--feed DIR [--since VERSION]]                compiles all content, and what changed for the update service
    Kelvarin.Content preview NAME [--shot FILE.png] [--boxes] [--tree]   shows one template or scene;
                             [--open PAGE,…]                             also what the game opens later;
                             [--state NAME] [--at SECONDS] [--film N]    an animator's state, a later time, a strip of N frames;
                             [--orbit AROUND,UP] [--zoom X] [--sides]    from another angle, or from four sides
    Kelvarin.Content assets                                              lists what the tables name: pictures, sounds, templates
    Kelvarin.Content content art [NAME] [SHEET.png]                      renders a contact sheet
    Kelvarin.Content content sound [NAME] [FOLDER]                       renders scores to files and prints their levels
      --content DIR   the source folder (default: content)
    """;

// Numbers are also written into the arguments of other programs.
CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
// Matched by position: the first argument is the folder itself, so --content plays no part, and
// the rest is handed on unparsed.
if (args is [var art, "art", .. var rest]) return ContactSheet.Run(new ContentFolder(art), rest);
if (args is [var scores, "sound", .. var which]) return SoundExport.Run(new ContentFolder(scores), which);
// Lists the options that take a value; a new one belongs here or in WithValue. Flags such as
// --gently are only asked for with Has.
var options = CommandLine.Parse(args, ["--content", "--out", "--work", "--feed", "--since", .. PreviewOptions.WithValue]);
string folder = options["--content"] ?? "content";
// Without any words the usage is printed below, which needs no folder.
if (options.Words.Count > 0 && !Directory.Exists(folder))
{
    Console.Error.WriteLine($"There is no folder \"{folder}\": go to the one that holds the sources, or name them with --content DIR");
    return 2;
}
if (!long.TryParse(options["--since"] ?? "0", out long since))
{
    Console.Error.WriteLine("--since takes a version in Unix seconds");
    return 2;
}
if (options.Words is ["preview", var name])
{
    try
    {
        var preview = PreviewOptions.From(options, Path.GetFullPath(folder), name);
        return preview.Shot is { } file ? new PreviewShot(preview).Run(file) : new PreviewWindow(preview).Run();
    }
    catch (FormatException e)
    {
        Console.Error.WriteLine(e.Message);
        return 2;
    }
    catch (WindowException e)
    {
        Console.Error.WriteLine($"{e.Message} A screenshot needs no display: --shot FILE.png");
        return 2;
    }
}
if (options.Words is ["build"])
{
    string work = Directory.CreateDirectory(options["--work"] ?? "artifacts/content").FullName;
    // Compiles the methods that the last build used on another core, ahead of their first call.
    System.Runtime.ProfileOptimization.SetProfileRoot(work);
    System.Runtime.ProfileOptimization.StartProfile("jit.profile");
    // Before the first build there is no state file; GetLastWriteTimeUtc then returns a date in
    // 1601 instead of throwing.
    WarmUp.Start(folder, File.GetLastWriteTimeUtc(Path.Combine(work, BuildState.FileName)));
    var workspace = new Workspace(new ContentFolder(folder));
    bool isGood = new Build(workspace, work, Path.GetFullPath(options["--out"] ?? "artifacts/content/BuiltIn")).Run();
    // The feed is written only after a good build, so a failed one leaves it as it was.
    if (isGood && options["--feed"] is { } feed) UpdateFeed.Write(workspace, feed, since);
    // Changes only the word in the messages; a failed build still returns 1.
    string severity = options.Has("--gently") ? "warning" : "error";
    // Written as file(line): severity code: text, which MSBuild recognizes in a tool's output. A
    // line number below 1 is shown as 1.
    foreach (var problem in workspace.Problems.All)
        Console.Error.WriteLine($"{Path.GetFullPath(Path.Combine(folder, problem.Location.File))}({Math.Max(1, problem.Location.Line)}): "
            + $"{severity} CONTENT: {problem.Message}");
    return isGood ? 0 : 1;
}
if (options.Words is ["assets"]) return AssetNames.Print(new Workspace(new ContentFolder(folder)));
Console.Error.WriteLine(usage);
return 2;
