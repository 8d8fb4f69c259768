namespace Kelvarin.Server;

/// <summary>
/// The server's time: the wall clock, including its jumps after sleep or a manual change. At a speed above 1 it runs ahead of the
/// wall clock, together with the game.
/// </summary>
/// <param name="since">When the game started, so that services that are restarted go on at its time.</param>
sealed class ServerClock(double speed, DateTimeOffset since, TimeProvider? machine = null) : TimeProvider
{
    readonly TimeProvider _machine = machine ?? System;

    public override DateTimeOffset GetUtcNow()
    {
        var now = _machine.GetUtcNow();
        return now + (now - since) * (speed - 1);
    }
}
