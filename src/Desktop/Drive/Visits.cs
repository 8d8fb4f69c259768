using System.Diagnostics;

namespace Kelvarin.Desktop.Drive;

/// <summary>Plays scripts in the real game, each in a process of its own.</summary>
static class Visits
{
    /// <summary>The argument that begins the program's command line for this.</summary>
    public const string Argument = "--drive";

    /// <summary>The program's exit code: 0 when all went well, 1 when a script failed.</summary>
    public static int Run(ReadOnlySpan<string> arguments)
    {
        var options = VisitOptions.Parse(arguments);
        return options.AfterLine is null ? PlayAll(options) : PlayOne(options);
    }

    static int PlayAll(VisitOptions options)
    {
        int failed = 0;
        // Only one game at a time can use a data folder, and each script goes on where the one before has ended.
        int jobs = options.DataFolder == "" ? options.Jobs : 1;
        Parallel.ForEach(options.Files, new ParallelOptions { MaxDegreeOfParallelism = jobs }, file =>
        {
            var watch = Stopwatch.StartNew();
            var own = options.DataFolder == "" ? Directory.CreateTempSubdirectory("kelvarin-visit-") : null;
            using var game = Start(
                options with { Files = [file], DataFolder = own?.FullName ?? options.DataFolder, AfterLine = 0 }, isHeard: true);
            string output = game.StandardOutput.ReadToEnd();
            game.WaitForExit();
            own?.Delete(recursive: true);
            if (game.ExitCode != 0) Interlocked.Increment(ref failed);
            lock (options)
                Console.Write($"{(game.ExitCode == 0 ? "ok    " : "FAILED")} {file} ({watch.Elapsed.TotalSeconds:0.0} s)\n{output}");
        });
        Console.WriteLine($"{options.Files.Length - failed} passed, {failed} failed");
        return failed == 0 ? 0 : 1;
    }

    static int PlayOne(VisitOptions options)
    {
        int code;
        VisitOptions? next;
        using (var visit = new Visit(options)) (code, next) = (visit.Play(), visit.Next);
        if (next is null) return code;
        // A restart is a real one: this process has ended its game, and the next one begins with the same data.
        using var game = Start(next, isHeard: false);
        game.WaitForExit();
        return game.ExitCode;
    }

    static Process Start(VisitOptions options, bool isHeard) =>
        Process.Start(
            new ProcessStartInfo(Environment.ProcessPath!, [Argument, .. options.ToArguments()]) { RedirectStandardOutput = isHeard })!;
}
