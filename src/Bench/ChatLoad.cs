/*
 * Starts the services in a temporary folder, connects 1,000 clients and measures how long chat
 * lines take to reach the members of each room. Each client has a writer and a reader that run
 * side by side. The writer puts its timestamp into the text of the line and the reader subtracts
 * it, which works because all clients share one process and one clock. A heartbeat sent after the
 * last line tells each reader to stop.
 */
using System.Diagnostics;
using System.Globalization;
using Kelvarin.Battles;
using Kelvarin.Server;
using NetMsg.Chat;
using NetMsg.Gate;

namespace Kelvarin.Bench;

/// <summary>Clients in full rooms, all writing: the time from sending a line until each member has read it.</summary>
static class ChatLoad
{
    const int Clients = 1000, Rounds = 4, WantedMs = 50;
    const string Prefix = "今天也来群里冒个泡 ";

    static readonly TimeSpan Interval = TimeSpan.FromSeconds(5);

    [Benchmark("chat")]
    static Figure Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelvarin-chat-");
        try
        {
            var (times, expected) = Measure(folder.FullName).GetAwaiter().GetResult();
            double most = ServerLoad.At(times, 0.99), half = ServerLoad.At(times, 0.5);
            return new(most <= WantedMs && times.Length == expected,
                $"{Clients} clients in full rooms: {times.Length} of {expected} lines arrived, 99 % within {most:0.0} ms, "
                + $"half within {half:0.0} ms", null, $"all, 99 % within {WantedMs} ms");
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    static async Task<(double[] Times, int Expected)> Measure(string folder)
    {
        await using var services = await Services.Start(Tables.All, Path.Combine(folder, "Services"), "", TimeProvider.System);
        using var web = new HttpClient();

        // New players fill one starting room after another.
        var members = new (LoadClient Client, int RoomId)[Clients];
        await Parallel.ForAsync(0, Clients, new ParallelOptions { MaxDegreeOfParallelism = 32 }, async (i, _) =>
        {
            var client = await LoadClient.Create($"chat{i}", services.Address, web);
            members[i] = (client, (await client.Ask<GetChatInfoP>(new GetChatInfoQ())).Rooms[0]);
        });
        // In a room of n members each of n lines a round is read n times, the writer's own copy
        // included. Two rooms of 500 would give 2 × 250,000 × 4 = 2,000,000.
        int expected = members.CountBy(member => member.RoomId).Sum(room => room.Value * room.Value) * Rounds;

        // ToList starts the readers now, before the first line is written.
        var readers = members.Select(member => Read(member.Client)).ToList();
        // The starts are spread evenly over the interval, 5 ms apart: client 500 waits 2.5 s.
        await Task.WhenAll(members.Select((member, i) => Write(member.Client, member.RoomId, Interval * i / Clients)));
        foreach (var (client, _) in members) await client.Send(new HeartQ());
        double[] times = [.. (await Task.WhenAll(readers)).SelectMany(times => times).Order()];
        foreach (var (client, _) in members) client.Dispose();
        return (times, expected);
    }

    static async Task Write(LoadClient client, int roomId, TimeSpan delay)
    {
        await Task.Delay(delay);
        for (int i = 0; i < Rounds; i++)
        {
            await client.Send(new SendRoomMsgQ(roomId, Prefix + Stopwatch.GetTimestamp()));
            // The pause after the last line gives it time to arrive, since a reader stops at the
            // heartbeat's reply and would miss later lines.
            await Task.Delay(i < Rounds - 1 ? Interval : TimeSpan.FromSeconds(1));
        }
    }

    /// <summary>Reads until the reply to the closing heartbeat.</summary>
    static async Task<List<double>> Read(LoadClient client)
    {
        var times = new List<double>();
        for (var message = await client.Read(); message is not HeartP; message = await client.Read())
        {
            // Other messages are skipped, because only text after the prefix can be parsed as a
            // timestamp.
            if (message is not NoticeRoomMsgP { Info.Content: var text } || !text.StartsWith(Prefix, StringComparison.Ordinal)) continue;
            times.Add(Stopwatch.GetElapsedTime(long.Parse(text.AsSpan(Prefix.Length), CultureInfo.InvariantCulture)).TotalMilliseconds);
        }
        return times;
    }
}
