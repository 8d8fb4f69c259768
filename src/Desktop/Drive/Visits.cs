using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Kelvarin.Desktop.Drive;

/// <summary>Plays scripts in the real game, each in a process of its own.</summary>
static class Visits
{
    /// <summary>The first command-line argument of this mode.</summary>
    public const string Argument = "--drive";

    /// <summary>Returns the exit code: 0 when all scripts passed, otherwise 1.</summary>
    public static int Run(ReadOnlySpan<string> arguments)
    {
        var options = VisitOptions.Parse(arguments);
        return options.State is null ? PlayAll(options) : PlayOne(options);
    }

    static int PlayAll(VisitOptions options)
    {
        var scratch = Directory.CreateTempSubdirectory("kelvarin-visits-");
        var assets = new Lazy<SharedAssets>(() => new(Path.Combine(scratch.FullName, "shared")));
        using var interrupted = new CancellationTokenSource();
        using var onInterrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Interrupt);
        using var onTerminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Interrupt);

        // Only one game at a time can use a data folder. Otherwise the longest scripts go first, so that none is left to run alone.
        bool sharesData = options.DataFolder != "";
        string[] files = sharesData ? options.Files : [.. options.Files.OrderByDescending(file => new FileInfo(file).Length)];
        var parallel = new ParallelOptions
        {
            MaxDegreeOfParallelism = sharesData ? 1 : options.Jobs,
            CancellationToken = interrupted.Token,
        };
        int passed = 0;
        try
        {
            Parallel.ForAsync(0, files.Length, parallel, Play).GetAwaiter().GetResult();
        }
        catch (OperationCanceledException)
        {
            Console.WriteLine("interrupted");
        }
        finally
        {
            if (assets.IsValueCreated) assets.Value.Dispose();
            scratch.Delete(recursive: true);
        }
        Console.WriteLine($"{passed} passed, {files.Length - passed} failed");
        return passed == files.Length ? 0 : 1;

        async ValueTask Play(int index, CancellationToken cancellation)
        {
            using var slot = await JobSlots.Acquire().WaitAsync(cancellation);
            string folder = sharesData ? options.DataFolder : scratch.CreateSubdirectory($"{index}").FullName;
            if (!sharesData && SharedAssets.Suits(ScriptFile.Read(files[index]))) assets.Value.LinkInto(folder);
            var state = new ScriptState();
            // What was played before, perhaps by hand, must not lie in the future.
            if (sharesData) state.Time = DateTimeOffset.Now;
            var own = options with { Files = [files[index]], DataFolder = folder, State = state };
            if (await PlayInProcess(own, cancellation)) Interlocked.Increment(ref passed);
            if (!sharesData) Directory.Delete(folder, recursive: true);
        }

        void Interrupt(PosixSignalContext signal)
        {
            signal.Cancel = true;
            interrupted.Cancel();
        }
    }

    static async Task<bool> PlayInProcess(VisitOptions options, CancellationToken cancellation)
    {
        var watch = Stopwatch.StartNew();
        var start = options.ToStartInfo();
        start.RedirectStandardOutput = true;
        using var game = Process.Start(start)!;
        using var kill = cancellation.Register(() => game.Kill(entireProcessTree: true));
        string output = await game.StandardOutput.ReadToEndAsync(CancellationToken.None);
        await game.WaitForExitAsync(CancellationToken.None);
        Console.Write($"{(game.ExitCode == 0 ? "ok    " : "FAILED")} {options.Files[0]} ({watch.Elapsed.TotalSeconds:0.0} s)\n{output}");
        return game.ExitCode == 0;
    }

    static int PlayOne(VisitOptions options)
    {
        bool restarts;
        using (var visit = new Visit(options))
        {
            if (!visit.Play()) return 1;
            restarts = visit.WantsRestart;
        }
        if (!restarts) return HasCleanEnd(options) ? 0 : 1;
        foreach (var (file, damage) in options.State!.Damages) damage.Damage(Path.Combine(options.DataFolder, file));
        options.State.Damages.Clear();
        // A restart is a real one: this process has ended its game, and the next one starts with the same data.
        using var game = Process.Start(options.ToStartInfo())!;
        game.WaitForExit();
        return game.ExitCode;
    }

    /// <summary>
    /// The services handle a script's last requests after its last step, so a final <c>log clean</c> also covers what they log until they
    /// end.
    /// </summary>
    static bool HasCleanEnd(VisitOptions options)
    {
        if (options.Join is not null || options.State?.FirstError is not { } error) return true;
        if (ScriptFile.Read(options.Files[0])[^1].Source != "log clean") return true;
        Console.WriteLine($"{options.Files[0]}: an error was logged after the last step\n  {error}");
        return false;
    }
}
