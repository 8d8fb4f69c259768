using Kelvarin.Tests;

namespace Kelvarin.Desktop.Tests;

/// <summary>A robot plays an hour of every day, from a new account to the end of everything. Its pace is that of docs/economy.md.</summary>
public sealed class JourneyTests(ITestOutputHelper output)
{
    const int MostDays = 60;

    /// <summary>With a plan, and in a long run also without one.</summary>
    public static TheoryData<bool> Players => Soak.IsLong ? [true, false] : [true];

    [Theory, Trait("soak", "journey"), MemberData(nameof(Players))]
    public void A_player_reaches_everything_without_paying(bool hasPlan)
    {
        using var journey = new Journey(Soak.Seed, TimeSpan.FromMinutes(Soak.Count(30, 60)), hasPlan);
        var goals = new Goals(journey);
        do
        {
            journey.PlayEvening();
            goals.Update();
            Print(journey.Describe(), goals.Days.Where(goal => goal.Value == journey.Day).Select(goal => goal.Key));
            journey.CompareWithNewLogin();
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
