using System.Diagnostics;
using Kelvarin.Platform;

namespace Kelvarin.Bench;

/// <summary>From starting the built program until the player sees something.</summary>
static class Start
{
    const int Rounds = 7;

    [Benchmark("start")]
    static Figure Run()
    {
        string program = Path.Combine(ServicesProcess.GameFolder, "Kelvarin.Desktop");
        if (!File.Exists(program)) throw new FileNotFoundException("build the game first: ./play builds and opens it");
        string data = Directory.CreateTempSubdirectory("kelvarin-start-").FullName;
        // The first start makes the player's data, as on a new machine. The game and the driver then remember what they have compiled.
        double first = Once(program, data, closes: true);
        double usual = Enumerable.Range(0, Rounds).Select(_ => Once(program, data)).Order().ElementAt(Rounds / 2);
        Directory.Delete(data, true);
        return new Figure(usual <= 0.6, $"{usual * 1000:N0} ms until the first picture ({first * 1000:N0} ms with new data)",
            null, "0.6 seconds");
    }

    static double Once(string program, string data, bool closes = false)
    {
        var clock = Stopwatch.StartNew();
        using var game = Process.Start(new ProcessStartInfo(program, ["--data", data]) { RedirectStandardError = true })!;
        try
        {
            while (game.StandardError.ReadLine() is { } line)
                if (line.Contains(GameWindow.FirstFrameMessage)) return clock.Elapsed.TotalSeconds;
            throw new InvalidOperationException("the game ended without a picture");
        }
        finally
        {
            // A plain "kill" asks the game to close.
            if (closes) Process.Start("kill", $"{game.Id}").Dispose();
            else game.Kill(entireProcessTree: true);
            game.WaitForExit();
        }
    }
}
