namespace Kelvarin.Game;

/// <summary>
/// Delays and repeated ticks in real seconds, whatever the game's time scale. Timers of the main thread run once a frame, those that are
/// due in the order of their times; one that is bound to an object ends with it without running.
/// </summary>
public static class TimerManager
{
    static readonly CachePool<TimerValue> _pool = new(64);
    static readonly PriorityQueue<(TimerValue Timer, int Use), (long Due, long Order)> _waiting = new();
    static Clock _clock = null!;
    static long _order, _lastStamp;

    public static void Initialize()
    {
        _clock = World.Current.Clock;
        _waiting.Clear();
        _lastStamp = UtcTimeStamp;
    }

    /// <summary>The current time as Unix seconds.</summary>
    public static long UtcTimeStamp => _clock.UnixSeconds;

    /// <summary>Local date and time of a Unix timestamp in seconds.</summary>
    public static DateTime GetDateTime(long stamp) => DateTimeOffset.FromUnixTimeSeconds(stamp).LocalDateTime;

    public static TimerValue AddTimer(float second, Action action, bool cycle = false, bool mainThread = true) =>
        Start(second, action, cycle, mainThread, isBound: false, null);

    /// <summary>Bound to an object: it runs on while the object is inactive and ends with it.</summary>
    public static TimerValue AddTimer(SceneObject? obj, float second, Action action, bool cycle = false) =>
        Start(second, action, cycle, mainThread: true, isBound: true, obj);

    public static void AddTimer(SceneObject? obj, float second, Action action, bool cycle, TimerValueRef? valueRef)
    {
        var timer = AddTimer(obj, second, action, cycle);
        valueRef?.Set(timer);
    }

    /// <summary>Runs what is due. A repeating timer with a period shorter than a frame runs several times.</summary>
    public static void Update()
    {
        WatchClock();
        long now = Now;
        while (_waiting.TryPeek(out var next, out var when) && when.Due <= now)
        {
            _waiting.Dequeue();
            if (next.Timer.Use == next.Use && next.Timer.Execute()) Wait(next.Timer, when.Due + next.Timer.Period);
        }
    }

    /// <summary>Stops the timers of objects that are gone: until they are due they would keep all that the object knows.</summary>
    public static void StopOrphaned()
    {
        foreach (var ((timer, use), _) in _waiting.UnorderedItems)
            if (timer.Use == use && timer.IsDestroyed) timer.Stop();
    }

    /// <summary>Timers don't follow the machine's clock, but logins and the times in the log do.</summary>
    static void WatchClock()
    {
        long stamp = UtcTimeStamp;
        if (stamp < _lastStamp) Log.Warning($"The machine's clock was set back by {_lastStamp - stamp} s");
        _lastStamp = stamp;
    }

    static long Now => (long)(_clock.RealTime * 1000);

    static TimerValue Start(float second, Action action, bool cycle, bool mainThread, bool isBound, SceneObject? obj)
    {
        var timer = mainThread ? _pool.Alloc() : new TimerValue();
        timer.Set(Math.Max(0, (int)(second * 1000)), action, cycle, mainThread, isBound, obj);
        // Never within the call that runs timers, however short it is: an action may start itself again.
        if (mainThread) Wait(timer, Now + Math.Max(1, timer.Period));
        return timer;
    }

    static void Wait(TimerValue timer, long due) => _waiting.Enqueue((timer, timer.Use), (due, _order++));

    internal static void Free(TimerValue timer) => _pool.Free(timer);
}
