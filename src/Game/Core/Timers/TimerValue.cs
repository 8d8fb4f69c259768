namespace Kelvarin.Game;

/// <summary>One running timer. It returns to a pool when it stops, so don't keep it; keep a <see cref="TimerValueRef"/>.</summary>
public sealed class TimerValue
{
    readonly List<TimerValueRef> _bindingRefs = [];
    Timer? _threadTimer;
    SceneObject? _gameObject;
    Action? _action;
    bool _isBound, _cycle, _hasFailed;
    volatile bool _closed = true;

    public bool Closed => _closed;

    /// <summary>Whether it runs in the frame loop. Otherwise it runs on a timer thread, even while the main thread is busy.</summary>
    public bool MainThread { get; private set; }

    /// <summary>Whether the object that it is bound to was destroyed.</summary>
    internal bool IsDestroyed => _isBound && _gameObject.Live() is null;

    internal int Period { get; private set; }

    /// <summary>Incremented on each reuse, so that a late firing of an earlier use is recognized.</summary>
    internal int Use { get; private set; }

    internal void Set(int period, Action action, bool cycle, bool mainThread, bool isBound, SceneObject? gameObject)
    {
        (Period, _action, _cycle, MainThread, _isBound, _gameObject) = (period, action, cycle, mainThread, isBound, gameObject);
        Use++;
        _hasFailed = false;
        _closed = false;
        if (!mainThread)
        {
            _threadTimer = new Timer(static timer => ((TimerValue)timer!).Execute(), this,
                period, cycle && period > 0 ? period : Timeout.Infinite);
        }
    }

    /// <summary>Runs the action; returns true if the timer should fire again.</summary>
    internal bool Execute()
    {
        // Another thread may stop it at any moment.
        var action = _action;
        if (_closed || action is null) return false;
        if (IsDestroyed)
        {
            Stop();
            return false;
        }
        int use = Use;
        try
        {
            action();
        }
        catch (Exception e)
        {
            // Log only the first failure of each use, or a repeating timer would flood the log.
            if (!_hasFailed) Log.Exception(e, "A timer's action");
            _hasFailed = Use == use;
        }
        // The action may have stopped the timer, and the pool may have reused it.
        if (_closed || Use != use) return false;
        if (_cycle && Period > 0) return true;
        Stop();
        return false;
    }

    public void Stop()
    {
        if (_closed) return;
        _closed = true;
        (_action, _gameObject) = (null, null);
        for (int i = _bindingRefs.Count - 1; i >= 0; i--) _bindingRefs[i].Forget();
        _bindingRefs.Clear();
        // A thread timer may still fire late, so it isn't pooled.
        if (MainThread) TimerManager.Free(this);
        else _threadTimer?.Dispose();
    }

    internal void Register(TimerValueRef valueRef) => _bindingRefs.Add(valueRef);
    internal void UnRegister(TimerValueRef valueRef) => _bindingRefs.Remove(valueRef);
}

/// <summary>A reusable handle to a timer; keep one for each purpose. Assigning a new timer doesn't stop the old one.</summary>
public sealed class TimerValueRef
{
    TimerValue? _value;

    public bool IsInRunning => _value is { Closed: false };

    public void Set(TimerValue value)
    {
        if (_value == value) return;
        _value?.UnRegister(this);
        _value = value;
        value.Register(this);
    }

    public void Stop() => _value?.Stop();

    internal void Forget() => _value = null;
}
