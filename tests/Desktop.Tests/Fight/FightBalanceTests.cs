using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

/// <summary>What the numbers in the tables mean for players of different skill.</summary>
[Trait("soak", "fight")]
public sealed class FightBalanceTests(FightGame game) : IClassFixture<FightGame>
{
    /// <summary>Enough for every flight path.</summary>
    const int Fights = 6;

    const float Beginner = 0, Average = 0.5f, Practised = 1;

    [Fact]
    public void ABeginnerWinsTheFirstFightAndNeedsARaisedDragonLater()
    {
        for (int kind = 1; kind <= Soak.Count(3, 4); kind++)
            Assert.Equal(Soak.Count(3, Fights), Play(kind, level: 1, monster: 1, Beginner, Soak.Count(3, Fights)).Won);

        // The strongest that a first search finds.
        Assert.Equal(3, Play(kind: 3, level: 1, monster: 5, Beginner, fights: 3).Won);
        Assert.Equal(0, Play(kind: 3, level: 1, monster: 7, Average, fights: 2).Won);
        Assert.Equal(2, Play(kind: 3, level: 14, monster: 7, Average, fights: 2).Won);
    }

    /// <summary>Prints for each dragon and monster: fights won, seconds, and the health that is left.</summary>
    [Fact]
    public void PrintTable()
    {
        if (!Soak.IsLong) return;
        foreach (float skill in new[] { Beginner, Practised })
        {
            foreach (int level in new[] { 1, 4, 8, 13, 19 })
            {
                Console.Write($"skill {skill}, level {level,2}");
                foreach (int monster in new[] { 1, 3, 5, 7, 9, 12 })
                {
                    var (won, seconds, health) = Play(kind: 3, level, monster, skill, Fights);
                    Console.Write($" | {monster}: {won}/{Fights} {seconds:0} s {health:0%}");
                }
                Console.WriteLine();
            }
        }
    }

    (int Won, double Seconds, double Health) Play(int kind, int level, int monster, float skill, int fights)
    {
        int won = 0;
        double seconds = 0, health = 0;
        game.Raise(kind, level);
        for (int seed = 1; seed <= fights; seed++)
        {
            game.Open(monster, seed);
            double start = game.World.Clock.Time;
            if (game.Play(skill, seed)) won++;
            seconds += game.World.Clock.Time - start;
            health += FightGame.Fight.PlayerFightActor.HpPercent;
        }
        return (won, seconds / fights, health / fights);
    }
}
