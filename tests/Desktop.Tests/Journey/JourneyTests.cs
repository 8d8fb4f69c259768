using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

/// <summary>A robot plays an hour of every day, from a new account to the end of everything. Its pace is that of docs/economy.md.</summary>
[Collection("phone")]
public sealed class JourneyTests(ITestOutputHelper output)
{
    const int MostDays = 60;

    [Theory, Trait("soak", "journey")]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_reaches_everything_without_paying(bool hasPlan)
    {
        if (!hasPlan && !Soak.IsLong) return;
        using var journey = new Journey(Soak.Seed, TimeSpan.FromMinutes(Soak.Count(30, 60)), hasPlan);
        var goals = new Goals(journey);
        do
        {
            journey.PlayEvening();
            goals.Update();
            Print(journey.Describe(), goals.Days.Where(goal => goal.Value == journey.Day).Select(goal => goal.Key));
            string[] seen = journey.Snapshot();
            journey.LogInAgain();
            Assert.Equal(seen, journey.Snapshot());
            journey.Sleep();
        }
        while (goals.Missing.Count > 0 && journey.Day < Soak.Count(2, MostDays));
        if (Soak.IsLong) Assert.Empty(goals.Missing);
    }

    /// <summary>A long run shows each day at once.</summary>
    void Print(string evening, IEnumerable<string> reached)
    {
        string line = $"{evening} | {string.Join(", ", reached)}";
        if (Soak.IsLong) Console.WriteLine(line);
        else output.WriteLine(line);
    }
}
