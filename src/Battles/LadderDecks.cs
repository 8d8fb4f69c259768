/*
 * Collects 600 random decks that meet the limits of a ranked match, lets each play a series
 * against others and sorts them by their share of wins. Print then writes 24 of them, from weakest
 * to strongest, as a JSON array. The fixed random seed and the computed battle seeds keep the
 * decks and pairings the same for a given number of battles.
 */
using Kelvarin.Rules;
using MatchType = Kelvarin.Rules.MatchType;

namespace Kelvarin.Battles;

/// <summary>
/// Finds decks of rising strength for the ladder's bots: it ranks random legal decks by their results against each other. The output is the
/// content of <c>LadderDecks.json</c>.
/// </summary>
static class LadderDecks
{
    const int Candidates = 600, Printed = 24;

    static readonly DeckCardLimt Limit = Tables.Load<DuelCfg>().DecksCardLimt[MatchType.Rank.ToIndex()];

    public static void Print(int battlesPerDeck)
    {
        var random = new Script.UI.CardBattle.Servers.BattleRandom(1);
        var decks = new List<List<int>>();
        while (decks.Count < Candidates)
        {
            var deck = Duel.RandomDeck(random);
            // RandomDeck follows the limits of a normal match, so each deck is checked again
            // against those of a ranked one.
            if (Limit.IsComplete(deck, Tables.Battle.Cards)) decks.Add(deck);
        }

        double[] rates = new double[Candidates];
        // Each pass writes only its own slot, and Duel.Between shuffles copies, so the shared
        // decks are only read and no lock is needed.
        Parallel.For(0, Candidates, i => rates[i] = WinRate(decks, i, battlesPerDeck));
        var ranked = decks.Zip(rates, (deck, rate) => (Deck: deck, Rate: rate)).OrderBy(entry => entry.Rate).ToList();

        Console.WriteLine("[");
        for (int i = 0; i < Printed; i++)
        {
            // Spreads the picks evenly over the ranking, both ends included: i = 0 gives 0, i = 1
            // gives 599 / 23 = 26, and i = 23 gives 599.
            var (deck, rate) = ranked[i * (Candidates - 1) / (Printed - 1)];
            string cards = string.Join(", ", deck), end = i < Printed - 1 ? "," : "";
            Console.WriteLine($$"""{"WinRate": {{rate * 100:F0}}, "Cards": [{{cards}}]}{{end}}""");
        }
        Console.WriteLine("]");
    }

    static double WinRate(List<List<int>> decks, int index, int battles)
    {
        int wins = 0;
        for (int i = 0; i < battles; i++)
        {
            // 7 shares no factor with 600, so the usual 200 battles meet 200 different opponents,
            // and none is the deck itself.
            var other = decks[(index + 1 + i * 7) % decks.Count];
            bool begins = i % 2 == 0;
            // Gives each deck its own range of seeds: with 200 battles, deck 2 uses 400 to 599.
            int seed = index * battles + i;
            var duel = begins ? Duel.Between(decks[index], other, seed) : Duel.Between(other, decks[index], seed);
            duel.Play();
            // A tie leaves Loser at 0 and so doesn't count as a win.
            if (duel.Loser == (begins ? Duel.Second : Duel.First)) wins++;
        }
        return (double)wins / battles;
    }
}
