using System.Diagnostics;

namespace Kelvarin.Server;

/// <summary>The world's time. It starts with the machine's and can run faster, together with the game's.</summary>
sealed class ServerClock(double speed = 1) : TimeProvider
{
    readonly DateTimeOffset _start = DateTimeOffset.UtcNow;
    readonly long _begin = Stopwatch.GetTimestamp();

    public override DateTimeOffset GetUtcNow() => _start + Stopwatch.GetElapsedTime(_begin) * speed;
}
