using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What a routine waits for: <c>yield return Wait.Seconds(2);</c></summary>
public readonly struct Wait
{
    internal enum Kind { Frame, Seconds, RealSeconds, Step, EndOfFrame, While, Routine }

    internal Kind Condition { get; private init; }
    internal double Amount { get; private init; }
    internal object? Other { get; private init; }

    /// <summary>Waits for the next frame; components enabled in this frame have had their first frame by then.</summary>
    public static Wait Frame => default;

    /// <summary>Waits for the next physics step.</summary>
    public static Wait Step => new() { Condition = Kind.Step };

    /// <summary>Waits until after this frame's late hooks and layout, before it is drawn.</summary>
    public static Wait EndOfFrame => new() { Condition = Kind.EndOfFrame };

    /// <summary>Waits for seconds of game time.</summary>
    public static Wait Seconds(double seconds) => new() { Condition = Kind.Seconds, Amount = seconds };

    public static Wait RealSeconds(double seconds) => new() { Condition = Kind.RealSeconds, Amount = seconds };

    /// <summary>Waits while the condition is true, checking it once per frame.</summary>
    public static Wait While(Func<bool> condition) => new() { Condition = Kind.While, Other = condition };

    public static Wait Until(Task task) => While(() => !task.IsCompleted);

    /// <summary>Runs another routine to its end.</summary>
    public static Wait For(IEnumerator<Wait> routine) => new() { Condition = Kind.Routine, Other = routine };
}

/// <summary>A running coroutine. It can be stopped at any time, even from inside itself.</summary>
public sealed class Routine
{
    readonly Stack<IEnumerator<Wait>> _steps = [];
    double _until;
    int _movedIn;
    Wait _wait;

    internal Routine(Component owner, IEnumerator<Wait> first)
    {
        Owner = owner;
        _steps.Push(first);
    }

    internal Component Owner { get; }
    public bool IsDone { get; private set; }

    public void Stop()
    {
        if (IsDone) return;
        IsDone = true;
        // A routine that stops itself is still executing; its enumerator is disposed when it returns.
        if (!_isMoving) DisposeSteps();
    }

    bool _isMoving;

    internal void Move(Clock clock)
    {
        _isMoving = true;
        _movedIn = clock.Frame;
        try
        {
            while (!IsDone)
            {
                if (!_steps.Peek().MoveNext())
                {
                    _steps.Pop().Dispose();
                    if (_steps.Count > 0) continue;
                    IsDone = true;
                    break;
                }
                _wait = _steps.Peek().Current;
                if (_wait.Condition == Wait.Kind.Routine)
                {
                    _steps.Push((IEnumerator<Wait>)_wait.Other!);
                    continue;
                }
                _until = _wait.Condition switch
                {
                    Wait.Kind.Seconds => clock.Time + _wait.Amount,
                    Wait.Kind.RealSeconds => clock.RealTime + _wait.Amount,
                    _ => 0,
                };
                break;
            }
        }
        catch (Exception e)
        {
            IsDone = true;
            Log.Exception(e, $"A routine of {Owner}");
        }
        _isMoving = false;
        if (IsDone) DisposeSteps();
    }

    internal bool IsDue(Clock clock, Wait.Kind moment)
    {
        if (IsDone) return false;
        if (moment != Wait.Kind.Frame) return _wait.Condition == moment;
        try
        {
            return _wait.Condition switch
            {
                Wait.Kind.Frame => clock.Frame > _movedIn,
                Wait.Kind.Seconds => clock.Time >= _until,
                Wait.Kind.RealSeconds => clock.RealTime >= _until,
                Wait.Kind.While => !((Func<bool>)_wait.Other!)(),
                _ => false,
            };
        }
        catch (Exception e)
        {
            Log.Exception(e, $"A condition that {Owner} waits for");
            Stop();
            return false;
        }
    }

    void DisposeSteps()
    {
        while (_steps.TryPop(out var step))
        {
            try
            {
                step.Dispose();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Stopping a routine of {Owner}");
            }
        }
    }
}

/// <summary>Runs the coroutines of all components in the order they were started.</summary>
sealed class Routines(Clock clock)
{
    readonly List<Routine> _playing = [];

    public Routine Start(Component owner, IEnumerator<Wait> steps)
    {
        var routine = new Routine(owner, steps);
        if (owner.IsDestroyed || !owner.Object.IsActivated)
        {
            Log.Warning($"{owner} is not active, so its routine does not start");
            routine.Stop();
            return routine;
        }
        // Register it before its first step, which may already deactivate or destroy its owner.
        _playing.Add(routine);
        routine.Move(clock);
        return routine;
    }

    public void StopAll(Component owner)
    {
        for (int i = 0; i < _playing.Count; i++)
            if (_playing[i].Owner == owner) _playing[i].Stop();
    }

    /// <summary>Resumes the routines that are due; returns whether there were any.</summary>
    public bool Run(Wait.Kind moment)
    {
        bool any = false;
        // Routines started meanwhile have already run their first step.
        for (int i = 0, count = _playing.Count; i < count; i++)
        {
            if (!_playing[i].IsDue(clock, moment)) continue;
            any = true;
            _playing[i].Move(clock);
        }
        _playing.RemoveAll(static routine => routine.IsDone);
        return any;
    }
}
