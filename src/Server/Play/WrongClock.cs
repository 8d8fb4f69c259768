namespace Kelvarin.Server;

/// <summary>Recognises times that were stored while the machine's clock was ahead. They would lie in the future until that day.</summary>
static class WrongClock
{
    /// <summary>
    /// Without a battery, a clock starts many years back. Then the stored times are right, and changing them would end rooms and date posts
    /// wrongly for good.
    /// </summary>
    const int MostAhead = 2 * 366 * 86400;

    /// <param name="latest">The latest time that is possible by the present clock.</param>
    public static bool WasAhead(int time, int latest) => time > latest && time - latest < MostAhead;

    /// <summary>Returns the time, or now instead of one in the future.</summary>
    public static int Correct(int time, int now) => WasAhead(time, now) ? now : time;
}
