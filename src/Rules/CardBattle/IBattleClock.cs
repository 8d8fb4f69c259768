namespace Script.UI.CardBattle.Servers;

/// <summary>The clock for deadlines. The rules never depend on it.</summary>
public interface IBattleClock
{
    /// <summary>The game server's time in whole seconds.</summary>
    int Now { get; }

    IBattleTimer NewTimer();
}

/// <summary>Runs one action once, on the thread that plays the battle and never from inside <see cref="Start"/>.</summary>
public interface IBattleTimer
{
    /// <summary>Replaces what the timer was waiting for.</summary>
    void Start(int seconds, Action action);

    void Stop();
}
