using Script.UI.CardBattle.Servers;

namespace Kelvarin.Game;

/// <summary>A battle's clock in the game. Its timers belong to no scene, because a seat is created before its scene is loaded.</summary>
sealed class BattleClock : IBattleClock
{
    readonly List<Timer> _timers = [];

    public int Now => Gate.ServerTime;

    public IBattleTimer NewTimer()
    {
        var timer = new Timer();
        _timers.Add(timer);
        return timer;
    }

    public void StopAll()
    {
        foreach (var timer in _timers) timer.Stop();
    }

    sealed class Timer : IBattleTimer
    {
        readonly TimerValueRef _running = new();

        public void Start(int seconds, Action action)
        {
            Stop();
            _running.Set(TimerManager.AddTimer(seconds, action));
        }

        public void Stop() => _running.Stop();
    }
}
