using Kelvarin.Rules;

namespace Kelvarin.Battles;

/// <summary>How hard the computer opponents of a normal match are for a new player.</summary>
public static class Opponents
{
    public static IEnumerable<FighterInitData> All =>
        Tables.Load<CardAIInitCfgs>().Table.Select(row => row.Fighters.Single(fighter => !fighter.RealPlayer));

    /// <summary>The share of battles that the starter deck wins in the hands of the computer. The sides take turns to begin.</summary>
    public static double StarterWinRate(FighterInitData opponent, int battles)
    {
        var starter = Tables.Load<CardTutorialInitCfgs>()[1]!.Rewards;
        int wins = 0;
        for (int seed = 0; seed < battles; seed++)
        {
            bool begins = seed % 2 == 0;
            var duel = begins ? Duel.Between(starter, opponent.Decks, seed) : Duel.Between(opponent.Decks, starter, seed);
            duel.Play();
            if (duel.Loser == (begins ? Duel.Second : Duel.First)) wins++;
        }
        return (double)wins / battles;
    }

    public static void Print(int battles)
    {
        foreach (var opponent in All) Console.WriteLine($"{StarterWinRate(opponent, battles),6:P0}  {opponent.Name}");
    }
}
