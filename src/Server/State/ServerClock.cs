namespace Kelvarin.Server;

/// <summary>
/// The server's time: the wall clock, including its jumps after sleep or a manual change. A script's game may start at another time and
/// run faster.
/// </summary>
/// <param name="since">When the game started by the wall clock, so that services that are restarted go on at its time.</param>
/// <param name="start">What the game's clock showed then.</param>
sealed class ServerClock(double speed, DateTimeOffset since, DateTimeOffset start, TimeProvider? machine = null) : TimeProvider
{
    readonly TimeProvider _machine = machine ?? System;

    /// <summary>Seconds of this clock in a real second.</summary>
    public double Speed => speed;

    public override DateTimeOffset GetUtcNow() => start.ToUniversalTime() + (_machine.GetUtcNow() - since) * speed;
}
