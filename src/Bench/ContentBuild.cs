using System.Diagnostics;

namespace Kelvarin.Bench;

/// <summary>
/// How long an author waits for the archive after saving one file, the compiler's start included. It works on a copy of the sources.
/// </summary>
static class ContentBuild
{
    const int Rounds = 3;

    static readonly string Root = Path.GetFullPath("../../../..", AppContext.BaseDirectory);

    public static string Compiler => Path.Combine(Root, "artifacts/bin/Content/release/Kelvarin.Content");

    [Benchmark("content")]
    static Figure Run()
    {
        string folder = CopySources();
        try
        {
            Compile(folder);
            double template = AfterChange(folder, "templates/home/InstallPanel.xml", text => text + "\n");
            double table = AfterChange(folder, "tables/AppCfgs.json", text => text + "\n");
            // A colour that no earlier run has drawn, since pictures are kept on the machine.
            double drawing = AfterChange(folder, "art/weather/weather.xml",
                text => text.Insert(text.LastIndexOf("</picture>", StringComparison.Ordinal),
                $"""<circle r="9" fill="#{Random.Shared.Next(1 << 24):X6}"/>"""));
            return new(Math.Max(template, Math.Max(table, drawing)) < 1,
                $"{template:0.00} s after a template has changed, {table:0.00} s after a table, {drawing:0.00} s after a drawing",
                null, "each under 1 second");
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Returns a new temporary folder with a copy of "content" in it. The caller deletes it.</summary>
    public static string CopySources()
    {
        string folder = Directory.CreateTempSubdirectory("kelvarin-content-").FullName;
        foreach (string file in Directory.EnumerateFiles(Path.Combine(Root, "content"), "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(folder, Path.GetRelativePath(Root, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        return folder;
    }

    static double AfterChange(string folder, string source, Func<string, string> change)
    {
        string file = Path.Combine(folder, "content", source);
        return Enumerable.Range(0, Rounds).Select(_ =>
        {
            File.WriteAllText(file, change(File.ReadAllText(file)));
            return Compile(folder);
        }).Order().ElementAt(Rounds / 2);
    }

    static double Compile(string folder)
    {
        var clock = Stopwatch.StartNew();
        var start = new ProcessStartInfo(Compiler, "build") { WorkingDirectory = folder, RedirectStandardOutput = true };
        // As src/Desktop/Desktop.csproj calls it.
        start.Environment["DOTNET_EnableWriteXorExecute"] = "0";
        using var build = Process.Start(start)!;
        string said = build.StandardOutput.ReadToEnd();
        build.WaitForExit();
        if (build.ExitCode != 0 || said == "") throw new InvalidOperationException("the compiler wrote no new archive");
        return clock.Elapsed.TotalSeconds;
    }
}
