namespace Script.UI.CardBattle.Servers;

/// <summary>A manually advanced clock, so that a whole battle runs as fast as it can be computed.</summary>
public sealed class SimulatedClock(int now = 0) : IBattleClock
{
    readonly List<Timer> _timers = [];
    long _started;

    public int Now { get; private set; } = now;

    public IBattleTimer NewTimer()
    {
        var timer = new Timer(this);
        _timers.Add(timer);
        return timer;
    }

    /// <summary>Runs all timers that are due up to that time.</summary>
    public void RunTo(int time)
    {
        while (Step(time)) { }
        Now = Math.Max(Now, time);
    }

    /// <summary>Shows another time without running any timer. They wait for as long as before.</summary>
    public void Set(int time)
    {
        foreach (var timer in _timers) timer.Due += time - Now;
        Now = time;
    }

    /// <summary>Advances to the next timer and runs it. Returns false when no timer is pending.</summary>
    public bool Step(int until = int.MaxValue)
    {
        Timer? next = null;
        foreach (var timer in _timers)
        {
            if (timer.Action is null) continue;
            if (next is null || (timer.Due, timer.Order).CompareTo((next.Due, next.Order)) < 0) next = timer;
        }
        if (next is null || next.Due > until) return false;
        Now = Math.Max(Now, next.Due);
        var action = next.Action!;
        next.Action = null;
        action();
        return true;
    }

    sealed class Timer(SimulatedClock clock) : IBattleTimer
    {
        public int Due;
        public long Order;
        public Action? Action;

        public void Start(int seconds, Action action) => (Due, Order, Action) = (clock.Now + seconds, clock._started++, action);

        public void Stop() => Action = null;
    }
}
