/*
 * Picks one of four reports by the first argument and reads an optional number from the second. A
 * command whose guard fails falls through to the usage text, which goes to the error stream with
 * exit code 2.
 */
using System.Globalization;
using Kelvarin.Battles;

// Set before any report, so that numbers print with a decimal point on every machine; the JSON and
// the tables rely on this thread's culture.
CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
switch (args)
{
    case ["story", .. var rest] when TryNumber(rest, Environment.TickCount, out int seed):
        BattleTranscript.Print(seed);
        return 0;
    // The reports divide by the number of battles, so zero and negative numbers are refused; a
    // story's seed may be either.
    case ["balance", .. var rest] when TryNumber(rest, 50_000, out int battles) && battles > 0:
        Balance.Print(battles);
        return 0;
    case ["opponents", .. var rest] when TryNumber(rest, 2000, out int battles) && battles > 0:
        Opponents.Print(battles);
        return 0;
    case ["decks", .. var rest] when TryNumber(rest, 200, out int battles) && battles > 0:
        LadderDecks.Print(battles);
        return 0;
    default:
        Console.Error.WriteLine("""
            Plays card battles between two computer players.
              ./battles story [SEED]        one battle, told event by event
              ./battles balance [BATTLES]   how often each card is on the winning side
              ./battles opponents [BATTLES] how often a new player's deck beats each computer opponent
              ./battles decks [BATTLES]     decks of rising strength for the ladder's bots
            """);
        return 2;
}

// Without an argument the usual number stands. A word that is no number, or a second argument,
// gives false.
static bool TryNumber(string[] rest, int usual, out int number)
{
    number = usual;
    return rest.Length == 0 || rest.Length == 1 && int.TryParse(rest[0], out number);
}
