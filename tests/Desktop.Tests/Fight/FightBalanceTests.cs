using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

/// <summary>What the numbers in the tables mean for players of different skill.</summary>
[Trait("soak", "fight")]
public sealed class FightBalanceTests(FightGame game) : IClassFixture<FightGame>
{
    /// <summary>Enough for every flight path.</summary>
    const int Fights = 6;

    /// <summary>The second one has won the first fights.</summary>
    const float Beginner = 0, Learner = 0.2f, Careless = 0.5f, Practised = 1;

    [Fact]
    public void A_beginner_wins_the_first_fights_and_needs_a_raised_dragon_later()
    {
        for (int kind = 1; kind <= 4; kind++)
        {
            game.Raise(kind, level: 1);
            for (int seed = 1; seed <= Soak.Count(1, Fights); seed++)
            {
                Assert.Equal(3, PlayInARow([1, 2, 3], Beginner, seed));
                // The strongest that a first search finds.
                Assert.Equal(1, PlayInARow([5], Beginner, seed));
            }
        }
        // The step from there to the monsters that need a raised dragon.
        Assert.InRange(Play(kind: 3, level: 5, monster: 6, Learner, fights: 5).Won, 4, 5);
        Assert.Equal(0, Play(kind: 3, level: 1, monster: 7, Careless, fights: 2).Won);
        Assert.Equal(2, Play(kind: 3, level: 14, monster: 7, Careless, fights: 2).Won);
    }

    [Fact]
    public void The_same_seed_gives_the_same_fight() =>
        Assert.Equal(Play(kind: 3, level: 13, monster: 9, Careless, fights: 3).Health, Play(3, 13, 9, Careless, 3).Health);

    [Fact]
    public void A_fight_costs_health_and_who_never_feeds_loses_one_in_three()
    {
        int fights = Soak.Count(4, 16);
        // After four rows the share still depends on luck.
        int rows = Soak.Count(12, 32);
        double allLost = 0;
        (int Level, int Monster)[] pairs = [(8, 7), (13, 9), (19, 12)];
        foreach (var (level, monster) in pairs)
        {
            var (won, _, health) = Play(kind: 3, level, monster, Practised, fights);
            int wonInARow = 0;
            for (int seed = 1; seed <= rows; seed++) wonInARow += PlayInARow([monster, monster, monster], Careless, seed);
            double lost = 1 - wonInARow / (3.0 * rows);
            allLost += lost;
            if (Soak.IsLong) Console.WriteLine($"level {level} against {monster}: practised {health:0%} left, careless {lost:0%} lost");
            Assert.Equal(fights, won);
            Assert.InRange(health, 0.4, 0.8);
        }
        Assert.InRange(allLost / pairs.Length, 0.25, 0.5);
    }

    /// <summary>Prints for each dragon and monster: fights won, seconds, and the health that is left.</summary>
    [Fact]
    public void Print_table()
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

    /// <summary>Returns how many of these fights are won without food in between.</summary>
    int PlayInARow(int[] monsters, float skill, int seed)
    {
        int won = 0;
        int? health = null;
        foreach (int monster in monsters)
        {
            game.Open(monster, seed * monsters.Length + won, health: health);
            if (game.Play(skill, seed * monsters.Length + won)) won++;
            health = Math.Max(1, FightGame.Fight.PlayerFightActor.Hp);
        }
        return won;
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
