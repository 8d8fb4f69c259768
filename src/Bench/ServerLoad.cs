/*
 * Measures how long the server takes to answer while many clients ask at once. The benchmark
 * starts the services in a temporary folder, lets all clients play side by side over one
 * HttpClient, and merges their times into one sorted array, from which the percentiles are read.
 * The folder is deleted even if a client fails.
 */
using System.Diagnostics;
using Kelvarin.Battles;
using Kelvarin.Server;
using NetMsg.Mail;
using NetMsg.Music;
using NetMsg.Setting;

namespace Kelvarin.Bench;

/// <summary>Many clients at once, each with a request a second: some only read, some change what the server must write first.</summary>
static class ServerLoad
{
    const int Clients = 200, Seconds = 10, WantedMs = 20;

    [Benchmark("server")]
    static Figure Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelvarin-load-");
        try
        {
            double[] times = Measure(folder.FullName).GetAwaiter().GetResult();
            double share = At(times, 0.99);
            return new(share <= WantedMs,
                $"{Clients} clients: 99 % within {share:0.0} ms, half within {At(times, 0.5):0.0} ms, the slowest {times[^1]:0.0} ms", null,
                $"99 % within {WantedMs} ms");
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    /// <summary>
    /// Needs a sorted array that isn't empty. With 2,000 times, a share of 0.99 reads index 1979
    /// (0.99 × 1999, cut off).
    /// </summary>
    public static double At(double[] sorted, double share) => sorted[(int)(share * (sorted.Length - 1))];

    static async Task<double[]> Measure(string folder)
    {
        await using var services = await Services.Start(Tables.All, Path.Combine(folder, "Services"), "", TimeProvider.System);
        using var web = new HttpClient();
        var dice = new Random(1);
        var players = new List<Task<List<double>>>();
        // Starts are spread over the first second, so that the clients don't all ask at the same
        // moment. The fixed seed repeats the same spread in every run.
        for (int i = 0; i < Clients; i++) players.Add(Play($"load{i}", services.Address, web, dice.Next(1000)));
        return [.. (await Task.WhenAll(players)).SelectMany(times => times).Order()];
    }

    static async Task<List<double>> Play(string account, string address, HttpClient web, int delay)
    {
        using var client = await LoadClient.Create(account, address, web);
        var times = new List<double>();
        await Task.Delay(delay);
        var watch = Stopwatch.StartNew();
        for (int i = 0; i < Seconds; i++)
        {
            double begin = watch.Elapsed.TotalMilliseconds;
            if (i % 3 == 0) await client.Ask<GetMailP>(new GetMailQ(0, 15));
            else if (i % 3 == 1) await client.Ask<NoticeThemeIndexP>(new SetThemeIndexQ(1 + i % 2), new GetThemeIndexQ());
            else await client.Ask<GetCurrMusicP>(new PlayMusicQ(1 + i % 3), new GetCurrMusicQ());
            times.Add(watch.Elapsed.TotalMilliseconds - begin);
            // Waits for a moment counted from the client's start, not from the last answer. After
            // a slow answer the next request follows sooner, or at once if it is already due.
            await Task.Delay(TimeSpan.FromMilliseconds(Math.Max(0, (i + 1) * 1000 - watch.Elapsed.TotalMilliseconds)));
        }
        return times;
    }
}
