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
        string program = Path.Combine(AppContext.BaseDirectory, "../../Desktop/release/Kelvarin.Desktop");
        if (!File.Exists(program)) throw new FileNotFoundException("build the game first: ./play builds and opens it");
        string data = Directory.CreateTempSubdirectory("kelvarin-start-").FullName;
        // The first start makes the player's data, as on a new machine; the driver keeps its shaders from then on.
        double first = Once(program, data);
        double usual = Enumerable.Range(0, Rounds).Select(_ => Once(program, data)).Order().ElementAt(Rounds / 2);
        Directory.Delete(data, true);
        return new Figure(usual <= 1, $"{usual * 1000:N0} ms until the first picture ({first * 1000:N0} ms with new data)",
            null, "1 second");
    }

    static double Once(string program, string data)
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
            game.Kill(entireProcessTree: true);
            game.WaitForExit();
        }
    }
}
