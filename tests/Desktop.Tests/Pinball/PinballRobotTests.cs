using System.Numerics;
using Kelvarin.Desktop.Drive;
using Kelvarin.Desktop.Gallery;
using Kelvarin.Engine;
using Kelvarin.Game;
using Kelvarin.Game.Pinball;
using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

/// <summary>Whole rounds without a login. KELVARIN_ROUNDS sets the length of the long form, for tuning.</summary>
public sealed class PinballRobotTests(ITestOutputHelper output)
{
    /// <summary>A grown ball may be wedged until the skill ends, and again by the next one.</summary>
    const double StuckSeconds = 14;
    const double MaxRoundSeconds = 900;

    readonly SortedDictionary<string, int> _hits = [];
    readonly List<string> _faults = [];

    readonly record struct Result(int Boss, bool IsWon, double Seconds, int Gold, int Candies, int Hits);

    [Fact, Trait("soak", "pinball")]
    public void No_ball_is_stuck_or_lost_and_the_first_boss_can_be_beaten()
    {
        using var phone = new Phone(logIn: false);
        int rounds = Soak.Count(4, int.TryParse(Environment.GetEnvironmentVariable("KELVARIN_ROUNDS"), out int given) ? given : 1000);
        var results = new List<Result>();
        for (int i = 0; i < rounds; i++) results.Add(Play(phone, boss: i % 8 < 4 ? 1 + i % 8 : 1, Soak.Seed + i));
        Report(results);

        Assert.Empty(_faults);
        if (rounds < 200) return;
        Assert.DoesNotContain(_hits, piece => piece.Value == 0);
        var first = results.FindAll(result => result.Boss == 1);
        Assert.InRange(first.Average(result => result.IsWon ? 1.0 : 0), 0.56, 0.77);
        Assert.InRange(first.Where(result => result.IsWon).Average(result => result.Seconds), 120, 240);
        Assert.InRange(first.Average(result => result.Gold), 200, 500);
    }

    /// <summary>What the robot never does, at random moments: resets, dialogs, and skills out of turn.</summary>
    [Fact, Trait("soak", "pinball-interruptions")]
    public void No_ball_is_stuck_or_lost_in_a_round_that_is_interrupted()
    {
        using var phone = new Phone(logIn: false);
        for (int i = 0; i < Soak.Count(2, 60); i++)
        {
            var random = new Random(Soak.Seed + i);
            Play(phone, boss: 1 + (i + 1) % 4, Soak.Seed + i, round => Interrupt(round, random));
        }
        _faults.ForEach(output.WriteLine);
        Assert.Empty(_faults);
    }

    static void Interrupt(Manager round, Random random)
    {
        var dialog = round.Panel.Messages;
        if (round.IsPaused)
        {
            if (dialog.ShowType == MsgboxShowType.Back && random.Next(30) == 0) dialog.OnNoClick();
            return;
        }
        int choice = random.Next(600);
        if (choice == 0) round.ResetBalls();
        else if (choice == 1) round.Boss.Attack();
        else if (choice < 6) dialog.DisplayBack();
    }

    Result Play(Phone phone, int boss, int seed, Action<Manager>? beforeFrame = null)
    {
        var round = phone.StartPinball(boss, seed);
        foreach (var piece in round.All<TablePiece>())
        {
            // A candy is gone before a second component hears of the ball; its count is in the result.
            if (piece is Candy) continue;
            string name = $"{piece.GetType().Name} at {piece.Transform.Position.X:0.0} {piece.Transform.Position.Z:0.0}";
            _hits.TryAdd(name, 0);
            piece.Object.Add<ContactCallback>().Begun = _ => _hits[name]++;
        }

        round.SkipEffects();
        var robot = new PinballRobot(round, seed);
        var rests = new Dictionary<Ball, (Vector3 Place, double Since)>();
        double seconds = 0;
        for (int faults = _faults.Count; !round.IsOver && _faults.Count == faults; seconds += 1 / 60.0)
        {
            beforeFrame?.Invoke(round);
            robot.Play();
            phone.Frame();
            foreach (var ball in round.Balls)
            {
                bool isFree = robot.IsWaiting(ball) || Vector3.Distance(rests.GetValueOrDefault(ball).Place, ball.Position) > 1.5f;
                if (isFree) rests[ball] = (ball.Position, seconds);
                if (seconds - rests[ball].Since > StuckSeconds) Fault($"stuck at {ball.Position}");
                if (!IsOnTable(ball.Position)) Fault($"off the table at {ball.Position}");
            }
            if (seconds > MaxRoundSeconds) Fault("the round never ends");
        }
        robot.ReleaseKeys();
        int health = round.Boss.Health;
        return new(boss, health == 0, seconds, round.Gold, round.Candys.Sum(candy => candy.Number), round.Boss.Cfg.Health - health);

        void Fault(string text) => _faults.Add($"Boss {boss}, seed {seed}, after {seconds:0} s: {text}");
    }

    static bool IsOnTable(Vector3 at) =>
        at is { Y: > 0.4f and < 0.6f, Z: > -1.6f } && float.Hypot(at.X - 0.85f, Math.Max(at.Z - 29, 0)) < 10.85f;

    void Report(List<Result> results)
    {
        foreach (var (piece, count) in _hits) output.WriteLine($"{piece,-32} {(double)count / results.Count,6:0.00} hits a round");
        foreach (var boss in results.GroupBy(result => result.Boss))
        {
            var wins = boss.Where(result => result.IsWon).ToList();
            double winSeconds = wins.Select(r => r.Seconds).DefaultIfEmpty().Average();
            output.WriteLine($"Boss {boss.Key}: {wins.Count} of {boss.Count()} won, in {winSeconds:0} s; "
                + $"a round: {boss.Average(r => r.Seconds):0} s, {boss.Average(r => r.Hits):0} hits, "
                + $"{boss.Average(r => r.Candies):0.0} candies, {boss.Average(r => r.Gold):0} gold (at most {boss.Max(r => r.Gold)})");
        }
        _faults.ForEach(output.WriteLine);
    }
}
