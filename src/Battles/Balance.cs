/*
 * Runs one battle for each seed from 0 up, in parallel, and adds the results to shared counters
 * through Interlocked. The report is worked out only after the parallel loop has ended, so it
 * reads settled numbers. Because the seeds are fixed, the same number of battles draws the same
 * decks again. Mark flags rates outside Low to High, both in the table and in the closing count.
 */
using Kelvarin.Rules;

namespace Kelvarin.Battles;

/// <summary>Plays many battles between random decks and counts how often each card was on the winning side.</summary>
static class Balance
{
    const int Low = 40;
    const int High = 60;

    public static void Print(int battles)
    {
        // The card id is the index, so no id may exceed the number of cards.
        int[] won = new int[Tables.Battle.Cards.Length + 1], lost = new int[won.Length];
        int ties = 0, firstWon = 0, turns = 0;
        Parallel.For(0, battles, seed =>
        {
            var duel = Duel.New(seed, usesAllSkills: true);
            duel.Play();
            Interlocked.Add(ref turns, duel.Server.Round);
            // A tie counts towards the turns but towards no card, so the rates rest on decided
            // battles alone.
            if (duel.Loser == 0)
            {
                Interlocked.Increment(ref ties);
                return;
            }
            if (duel.Loser == Duel.Second) Interlocked.Increment(ref firstWon);
            foreach (var fighter in duel.InitData.Fighters)
            {
                foreach (int card in fighter.Decks) Interlocked.Increment(ref (fighter.PlayerId == duel.Loser ? lost : won)[card]);
            }
        });

        // Dropping cards without a decided battle keeps the division below from being 0 / 0. Three
        // wins and one loss give 75.0.
        var rates = Tables.Battle.Cards.Table.Where(c => won[c.Id] + lost[c.Id] > 0)
            .Select(c => (Card: c, Rate: 100.0 * won[c.Id] / (won[c.Id] + lost[c.Id])))
            .OrderByDescending(r => r.Rate).ThenBy(r => r.Card.Id).ToList();
        Console.WriteLine("won %   card  price attack health  name");
        foreach (var (card, rate) in rates)
            Console.WriteLine($"{rate,5:F1} {Mark(rate)} {card.Id,4} {card.Price,6} {card.Attack,6} {card.Hp,6}  {Type(card)} {card.Name}");

        Console.WriteLine();
        Console.WriteLine($"{battles} battles of {turns / (double)battles:F1} turns, {100.0 * ties / battles:F1} % ties");
        // If every battle is a tie, the divisor becomes 1 and the line shows 0.0.
        Console.WriteLine($"the side that begins wins {100.0 * firstWon / Math.Max(1, battles - ties):F1} %");
        Console.WriteLine($"cards outside {Low} to {High} %: {rates.Count(r => Mark(r.Rate) != ' ')}");
    }

    /// <summary>
    /// The bounds themselves are inside: 40.0 and 60.0 get a space, 60.1 gets a plus.
    /// </summary>
    static char Mark(double rate) => rate < Low ? '-' : rate > High ? '+' : ' ';

    static string Type(CardCfg card) => $"{card.Property,-7} {card.Type,-8}";
}
