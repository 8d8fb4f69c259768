namespace Kelvarin.Rules;

/// <summary>
/// A wait of known length, which is stored as the time of its end in Unix seconds. It never takes longer than its full length: if it began
/// while the clock was ahead, it starts again once the clock is right.
/// </summary>
public readonly record struct Cooldown(int Seconds)
{
    /// <summary>The client's clock may be ahead of the server's by so many seconds.</summary>
    public const int ClockTolerance = 5;

    /// <summary>Returns the end of a wait that begins now.</summary>
    public int Begin(int now) => now + Seconds;

    /// <summary>Brings an end nearer that is more than the full length away; returns whether it was.</summary>
    public bool Limit(ref int end, int now)
    {
        if (end - now <= Seconds) return false;
        end = Begin(now);
        return true;
    }

    /// <summary>Whether the server believes a client that the wait is over.</summary>
    public static bool IsOver(int end, int now) => now + ClockTolerance >= end;
}
