namespace Kelvarin.Server;

/// <summary>
/// The server's time: the wall clock, including its jumps after sleep or a manual change. At a speed above 1 it runs ahead of the
/// wall clock, together with the game.
/// </summary>
sealed class ServerClock(double speed = 1, TimeProvider? machine = null) : TimeProvider
{
    readonly TimeProvider _machine = machine ?? System;
    readonly long _start = (machine ?? System).GetTimestamp();

    public override DateTimeOffset GetUtcNow() => _machine.GetUtcNow() + _machine.GetElapsedTime(_start) * (speed - 1);
}
