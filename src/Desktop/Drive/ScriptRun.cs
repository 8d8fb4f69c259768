using System.Collections;

namespace Kelvarin.Desktop.Drive;

/// <summary>
/// Runs a script frame by frame. Iterators yield null to let a frame pass, or an iterator, a <see cref="Step"/> or an
/// <see cref="Interruptible"/> to run first.
/// </summary>
sealed class ScriptRun
{
    /// <summary>Yielded instead of null by a step that only waits, and can therefore be abandoned without leaving a finger down.</summary>
    public static readonly object Waiting = new();

    readonly Driver _driver;
    readonly List<(IEnumerator Frames, Condition? Until)> _stack = [];

    public ScriptRun(IEnumerable script, Driver driver)
    {
        _driver = driver;
        Push(script);
    }

    /// <summary>The step that is running, or ran last.</summary>
    public Step? Current { get; private set; }

    /// <summary>Finds unknown steps and wrong arguments before anything runs; <see cref="Current"/> is then the wrong step.</summary>
    public void Validate(IEnumerable<Step> steps)
    {
        foreach (var step in steps)
        {
            Current = step;
            StepRegistry.Bind(step, _driver);
            if (step.Body is null) continue;
            if (step.Body.Any(inner => inner.Source == "restart")) throw new StepException("\"restart\" can't be repeated");
            Validate(step.Body);
        }
    }

    /// <summary>Does what can be done in this frame. Returns false at the end of the script.</summary>
    public bool Advance()
    {
        while (_stack.Count > 0)
        {
            var frames = _stack[^1].Frames;
            if (!frames.MoveNext())
            {
                _stack.RemoveAt(_stack.Count - 1);
                continue;
            }
            switch (frames.Current)
            {
                case Step step:
                    Current = step;
                    Push(StepRegistry.Bind(step, _driver));
                    break;
                case Interruptible block:
                    Push(block.Frames, block.Until);
                    break;
                case IEnumerable inner:
                    Push(inner);
                    break;
                default:
                    if (frames.Current == Waiting) LeaveInterruptedBlock();
                    return true;
            }
        }
        return false;
    }

    void Push(IEnumerable frames, Condition? until = null) => _stack.Add((frames.GetEnumerator(), until));

    void LeaveInterruptedBlock()
    {
        int block = _stack.FindIndex(entry => entry.Until is { } until && until() is null);
        if (block >= 0) _stack.RemoveRange(block, _stack.Count - block);
    }
}

/// <summary>Steps that are abandoned when a condition is met while one of them is waiting.</summary>
sealed record Interruptible(IEnumerable Frames, Condition Until);
