namespace Kelvarin.Engine;

/// <summary>All clocks of the game, in seconds, moved on once a frame. Tests move them with a time provider of their own.</summary>
public sealed class Clock
{
    /// <summary>After a longer pause (a sleeping machine, a stopped debugger) the game goes on as if this much had passed.</summary>
    const double LongestFrame = 1 / 3.0;

    readonly TimeProvider _source;
    readonly long _start;
    double _last, _time, _unscaledTime, _fixedTime, _sceneStart;

    internal Clock(TimeProvider source)
    {
        _source = source;
        _start = source.GetTimestamp();
    }

    public int Frame { get; private set; }

    /// <summary>Game time: runs <see cref="Scale"/> times as fast as real time and stands still at 0.</summary>
    public double Time => _time;
    /// <summary>Game time since the active scene became the active one.</summary>
    public double SceneTime => _time - _sceneStart;

    public float Delta { get; private set; }

    public double UnscaledTime => _unscaledTime;
    public float UnscaledDelta { get; private set; }

    /// <summary>Real seconds since the start, at this very moment.</summary>
    public double RealTime => _source.GetElapsedTime(_start).TotalSeconds;

    public DateTimeOffset LocalNow => _source.GetLocalNow();
    public long UnixSeconds => _source.GetUtcNow().ToUnixTimeSeconds();

    public float Scale
    {
        get;
        set => field = float.IsFinite(value) ? Math.Max(0, value) : throw new ArgumentOutOfRangeException(nameof(value));
    } = 1;

    /// <summary>Game seconds between two steps of the physics.</summary>
    public float FixedStep
    {
        get;
        set => field = value > 0.0001f ? value : throw new ArgumentOutOfRangeException(nameof(value), "A step takes more than 0.1 ms");
    } = 0.02f;

    /// <summary>How far game time has run past the last step, from 0 to 1 of a step.</summary>
    public float StepFraction => (float)Math.Clamp((_time - _fixedTime) / FixedStep, 0, 1);

    internal void BeginScene() => _sceneStart = _time;

    internal void NextFrame()
    {
        double now = RealTime, passed = Math.Clamp(now - _last, 0, LongestFrame);
        _last = now;
        Frame++;
        (UnscaledDelta, Delta) = ((float)passed, (float)(passed * Scale));
        _unscaledTime += passed;
        _time += passed * Scale;
    }

    /// <summary>True as long as another step is due in this frame.</summary>
    internal bool NextStep()
    {
        if (_fixedTime + FixedStep > _time) return false;
        _fixedTime += FixedStep;
        return true;
    }
}
