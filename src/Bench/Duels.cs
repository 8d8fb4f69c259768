/*
 * Lets 1,000 clients fight 500 battles on one server and measures how long an operation takes to
 * come back. Each Duellist signs up, waits for its battle and then acts about once a second for
 * thirty seconds, while Read applies the echoes to the same NetworkPlayer. The two tasks share the
 * player, the queue, the awaited operation and its time, and touch them under the lock on _sent
 * once both are running. A closing heartbeat ends Read.
 */
using System.Diagnostics;
using Kelvarin.Battles;
using Kelvarin.Server;
using NetMsg.Card;
using NetMsg.CardBattle;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Bench;

/// <summary>Many battles between players at once: the time from sending an operation until its echo is back.</summary>
static class Duels
{
    const int Battles = 500, Clients = Battles * 2, WantedMs = 20;

    static readonly TimeSpan Interval = TimeSpan.FromSeconds(1), Length = TimeSpan.FromSeconds(30);

    [Benchmark("duels")]
    static Figure Run()
    {
        var folder = Directory.CreateTempSubdirectory("kelvarin-duels-");
        try
        {
            double[] times = Measure(folder.FullName).GetAwaiter().GetResult();
            double most = ServerLoad.At(times, 0.99), half = ServerLoad.At(times, 0.5);
            // Asks for more than one timed echo per client on average, so a run whose battles
            // stall can't pass on a few quick echoes.
            return new(most <= WantedMs && times.Length > Clients,
                $"{Battles} battles: {times.Length} operations echoed, 99 % within {most:0.0} ms, half within {half:0.0} ms", null,
                $"99 % within {WantedMs} ms");
        }
        finally
        {
            folder.Delete(recursive: true);
        }
    }

    static async Task<double[]> Measure(string folder)
    {
        await using var services = await Services.Start(Tables.All, Path.Combine(folder, "Services"), "", TimeProvider.System);
        using var web = new HttpClient();
        var clients = new Duellist[Clients];
        await Parallel.ForAsync(0, Clients, new ParallelOptions { MaxDegreeOfParallelism = 32 }, async (i, _) =>
            clients[i] = new Duellist(await LoadClient.Create($"duel{i}", services.Address, web), i));
        // The plays must run together, since each waits for an announcement that names two
        // players. Their first acts are 1 ms apart: client 250 starts after 250 ms.
        await Task.WhenAll(clients.Select((client, i) => client.Play(Interval * i / Clients)));
        foreach (var client in clients) client.Dispose();
        return [.. clients.SelectMany(client => client.Times).Order()];
    }

    /// <summary>Acts once a second, while another task reads.</summary>
    sealed class Duellist(LoadClient client, int seed) : IDisposable
    {
        /// <summary>
        /// Filled by the player through the callback given to Enter and emptied in the same order
        /// by Act. It is also the lock for the state shared with Read.
        /// </summary>
        readonly Queue<Operation> _sent = [];
        NetworkPlayer? _player;
        /// <summary>
        /// Null once its echo has been timed.
        /// </summary>
        Operation? _awaited;
        long _sentAt;

        public List<double> Times { get; } = [];

        public async Task Play(TimeSpan delay)
        {
            await client.Ask<UpgradeCardProgressP>(new UpgradeCardProgressQ(0));
            await client.Send(new SignMatchQ(0, UseStamina: false));
            var announcement = await ReadAnnouncement();
            long id = await FindOwnId(announcement);
            _player = NetworkPlayer.Enter(announcement, MatchType.Sport, id, seed, _sent.Enqueue);
            // Starts only after _player is set, because Read applies each echo to it.
            var reading = Read();
            await Task.Delay(delay);
            // The delay follows each act, so the period is a second plus the time that the act
            // took.
            for (var watch = Stopwatch.StartNew(); watch.Elapsed < Length; await Task.Delay(Interval)) await Act(announcement.BattleId);
            await client.Send(new NetMsg.Gate.HeartQ());
            await reading;
        }

        async Task<EnterBattleFieldP> ReadAnnouncement()
        {
            while (true)
                if (await client.Read() is EnterBattleFieldP announcement) return announcement;
        }

        async Task<long> FindOwnId(EnterBattleFieldP announcement)
        {
            // The announcement gives two players but not which of them is this client, so the name
            // made from the seed decides. Single throws unless exactly one matches.
            var names = await client.Ask<NetMsg.Player.GetPlayerDynamicP>(new NetMsg.Player.GetPlayersDynamicQ(
                new((int)NetMsg.Player.PlayerDynamicTag.Name), [announcement.Offensive.PlayerId, announcement.Defensive.PlayerId]));
            return names.Dynamics.Single(entry => entry.Strings[0] == $"duel{seed}").PlayerId;
        }

        async Task Act(int battleId)
        {
            // The operation and its time are set under one lock, so Read can't pair a new
            // operation with an old time. Sending happens outside, since C# allows no await within
            // a lock.
            lock (_sent)
            {
                _awaited = _player!.Act();
                _sentAt = Stopwatch.GetTimestamp();
            }
            while (TryTake() is { } operation) await client.Send(new ReqOperationQ(battleId, operation));
        }

        Operation? TryTake()
        {
            lock (_sent) return _sent.TryDequeue(out var operation) ? operation : null;
        }

        /// <summary>Reads until the reply to the closing heartbeat.</summary>
        async Task Read()
        {
            for (var message = await client.Read(); message is not NetMsg.Gate.HeartP; message = await client.Read())
            {
                if (message is not NoticeOperationP { Operation: var echo }) continue;
                lock (_sent)
                {
                    // The opponent never sends the same kind in the same turn, but for picks.
                    if (_awaited?.GetType() == echo.GetType() && echo is not ChoseCard)
                    {
                        Times.Add(Stopwatch.GetElapsedTime(_sentAt).TotalMilliseconds);
                        // Cleared so that a later echo of the same kind isn't timed again.
                        _awaited = null;
                    }
                    // Runs for each echo, timed or not, because the player has to follow the
                    // opponent's operations too.
                    _player!.Apply(echo);
                }
            }
        }

        public void Dispose() => client.Dispose();
    }
}
