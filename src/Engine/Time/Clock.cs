namespace Kelvarin.Engine;

/// <summary>Game time and real time in seconds, advanced once per frame. Tests control it through a time provider.</summary>
public sealed class Clock
{
    /// <summary>The maximum frame delta, so that the game doesn't jump after sleep or a debugger break.</summary>
    const double MaxDelta = 1 / 3.0;

    /// <summary>A longer frame means that the machine has slept. Only Windows counts that as elapsed time.</summary>
    const double LongestFrame = 10;

    const float DefaultFixedStep = 0.02f;

    readonly TimeProvider _source;
    readonly long _start;
    double _slept, _last, _time, _unscaledTime, _fixedTime, _sceneStart;

    internal Clock(TimeProvider source)
    {
        _source = source;
        _start = source.GetTimestamp();
    }

    public int Frame { get; private set; }

    /// <summary>Game time: runs <see cref="Scale"/> times as fast as real time and stands still at 0.</summary>
    public double Time => _time;
    /// <summary>Game time since the active scene was activated.</summary>
    public double SceneTime => _time - _sceneStart;

    public float Delta { get; private set; }

    public double UnscaledTime => _unscaledTime;
    public float UnscaledDelta { get; private set; }

    /// <summary>Real seconds since the start without the machine's sleep, read now and not at the start of the frame.</summary>
    public double RealTime => _source.GetElapsedTime(_start).TotalSeconds - _slept;

    public DateTimeOffset LocalNow => _source.GetLocalNow();
    public long UnixSeconds => _source.GetUtcNow().ToUnixTimeSeconds();

    public float Scale
    {
        get;
        set => field = float.IsFinite(value) ? Math.Max(0, value) : throw new ArgumentOutOfRangeException(nameof(value));
    } = 1;

    /// <summary>The length of a physics step, in game seconds.</summary>
    public float FixedStep
    {
        get;
        set => field = value > 0.0001f
            ? value
            : throw new ArgumentOutOfRangeException(nameof(value), "The fixed step must be longer than 0.1 ms");
    } = DefaultFixedStep;

    /// <summary>How far game time has run past the last step, from 0 to 1 of a step.</summary>
    public float StepFraction => (float)Math.Clamp((_time - _fixedTime) / FixedStep, 0, 1);

    internal void BeginScene()
    {
        Scale = 1;
        // The steps begin with the scene, or its physics would depend on when the player came, and a long step would be made up for by a
        // rush of short ones.
        _sceneStart = _fixedTime = _time;
        FixedStep = DefaultFixedStep;
    }

    internal void NextFrame()
    {
        double elapsed = RealTime - _last;
        if (elapsed > LongestFrame) _slept += elapsed;
        double now = RealTime, passed = Math.Clamp(now - _last, 0, MaxDelta);
        _last = now;
        Frame++;
        (UnscaledDelta, Delta) = ((float)passed, (float)(passed * Scale));
        _unscaledTime += passed;
        _time += passed * Scale;
    }

    /// <summary>Consumes one fixed step; returns false when no more are due in this frame.</summary>
    internal bool NextStep()
    {
        if (_fixedTime + FixedStep > _time) return false;
        _fixedTime += FixedStep;
        return true;
    }
}
