namespace Kelvarin.Game;

/// <summary>
/// One-shot and repeating timers in real seconds, independent of the time scale. Main-thread timers are checked once per frame and run in
/// order of their due times. A timer bound to an object is dropped when the object is destroyed.
/// </summary>
public static class TimerManager
{
    static readonly WorldLocal<CachePool<TimerValue>> _pool = new(() => new(64));
    static readonly WorldLocal<PriorityQueue<(TimerValue Timer, int Use), (long Due, long Order)>> _waiting = new(() => new());
    static readonly WorldLocal<Clock> _clock = new();
    static readonly WorldLocal<long> _order = new(), _lastStamp = new();

    public static void Initialize()
    {
        _clock.Value = World.Current.Clock;
        _waiting.Value.Clear();
        _lastStamp.Value = UtcTimeStamp;
    }

    /// <summary>The current time as Unix seconds.</summary>
    public static long UtcTimeStamp => _clock.Value.UnixSeconds;

    /// <summary>Local date and time of a Unix timestamp in seconds.</summary>
    public static DateTime GetDateTime(long stamp) => DateTimeOffset.FromUnixTimeSeconds(stamp).LocalDateTime;

    public static TimerValue AddTimer(float second, Action action, bool cycle = false, bool mainThread = true) =>
        Start(second, action, cycle, mainThread, isBound: false, null);

    /// <summary>Adds a timer that keeps running while the object is inactive and stops when it is destroyed.</summary>
    public static TimerValue AddTimer(SceneObject? obj, float second, Action action, bool cycle = false) =>
        Start(second, action, cycle, mainThread: true, isBound: true, obj);

    public static void AddTimer(SceneObject? obj, float second, Action action, bool cycle, TimerValueRef? valueRef)
    {
        var timer = AddTimer(obj, second, action, cycle);
        valueRef?.Set(timer);
    }

    /// <summary>Runs the due timers. A repeating timer with a period shorter than a frame runs several times.</summary>
    public static void Update()
    {
        WatchClock();
        long now = Now;
        while (_waiting.Value.TryPeek(out var next, out var when) && when.Due <= now)
        {
            _waiting.Value.Dequeue();
            if (next.Timer.Use == next.Use && next.Timer.Execute()) Wait(next.Timer, when.Due + next.Timer.Period);
        }
    }

    /// <summary>Stops the timers of destroyed objects, which would otherwise keep those objects in memory until they are due.</summary>
    public static void StopOrphaned()
    {
        foreach (var ((timer, use), _) in _waiting.Value.UnorderedItems)
            if (timer.Use == use && timer.IsDestroyed) timer.Stop();
    }

    /// <summary>Watches for changes of the system clock, which don't affect timers but do affect logins and log times.</summary>
    static void WatchClock()
    {
        long stamp = UtcTimeStamp;
        if (stamp < _lastStamp.Value) Log.Warning($"The machine's clock was set back by {_lastStamp.Value - stamp} s");
        _lastStamp.Value = stamp;
    }

    static long Now => (long)(_clock.Value.RealTime * 1000);

    static TimerValue Start(float second, Action action, bool cycle, bool mainThread, bool isBound, SceneObject? obj)
    {
        var timer = mainThread ? _pool.Value.Alloc() : new TimerValue();
        timer.Set(Math.Max(0, (int)(second * 1000)), action, cycle, mainThread, isBound, obj);
        // Never due within the current update, however short the period: an action may restart its own timer.
        if (mainThread) Wait(timer, Now + Math.Max(1, timer.Period));
        return timer;
    }

    static void Wait(TimerValue timer, long due) => _waiting.Value.Enqueue((timer, timer.Use), (due, _order.Value++));

    internal static void Free(TimerValue timer) => _pool.Value.Free(timer);
}
