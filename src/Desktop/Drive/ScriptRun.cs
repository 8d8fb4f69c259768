using System.Collections;

namespace Kelvarin.Desktop.Drive;

/// <summary>Where a script stands.</summary>
sealed class ScriptRun(IEnumerable<Step> script, Steps steps)
{
    readonly Queue<Step> _ahead = new(script);
    readonly Stack<IEnumerator> _doing = [];

    /// <summary>The step that is being done, or was the last.</summary>
    public Step? Current { get; private set; }

    /// <summary>Finds steps that nobody knows before anything is done.</summary>
    public void Check()
    {
        foreach (var step in _ahead)
        {
            Current = step;
            steps.Prepare(step);
        }
    }

    /// <summary>Does what can be done in this frame. False when the script is at its end.</summary>
    public bool GoOn()
    {
        while (true)
        {
            if (!_doing.TryPeek(out var doing))
            {
                if (!_ahead.TryDequeue(out var next)) return false;
                Current = next;
                _doing.Push(steps.Prepare(next).GetEnumerator());
            }
            else if (!doing.MoveNext()) _doing.Pop();
            else if (doing.Current is IEnumerable inner) _doing.Push(inner.GetEnumerator());
            else return true;
        }
    }

    /// <summary>Drops what is left of the script for one last thing.</summary>
    public void EndWith(IEnumerable last)
    {
        _ahead.Clear();
        _doing.Clear();
        _doing.Push(last.GetEnumerator());
    }
}
