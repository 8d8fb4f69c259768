/*
 * Plays a sequence's steps by moving a shared time position over a list sorted by start time.
 * Steps before _next have been reached and the others are still waiting, while _shown is the time
 * last applied. MoveTo advances running steps and starts due ones, or hands over to MoveBack when
 * the time lies earlier. Steps are added before playback, as inserting one would shift the indexes
 * that _next relies on.
 */
namespace Kelvarin.Engine;

/// <summary>The tweens and callbacks of a sequence, ordered by time.</summary>
sealed class TweenSteps
{
    readonly record struct Step(double At, TweenState? Run, Action? Call)
    {
        public double End => At + (Run?.Length ?? 0);
    }

    readonly List<Step> _steps = [];
    double _lastAppended, _shown;
    int _next;

    public double Length { get; private set; }

    /// <summary>
    /// The old Length is stored before Insert extends it. After appending 2 s and 1 s, a joined
    /// tween starts at 2; if it lasts 4 s, the next append starts at 6.
    /// </summary>
    public void Append(TweenState? run, Action? call) => Insert(_lastAppended = Length, run, call);
    public void Join(TweenState run) => Insert(_lastAppended, run, null);
    public void Wait(double seconds) => _lastAppended = Length += Math.Max(0, seconds);

    /// <summary>
    /// A step goes behind those with the same time, so equal times keep the order of adding.
    /// Negative times become 0.
    /// </summary>
    public void Insert(double at, TweenState? run, Action? call)
    {
        var step = new Step(at > 0 ? at : 0, run, call);
        int place = _steps.Count;
        while (place > 0 && _steps[place - 1].At > step.At) place--;
        _steps.Insert(place, step);
        Length = Math.Max(Length, step.End);
    }

    /// <summary>
    /// Moving forward stops at each step's start and end, so that one long frame has the same effect as many short ones. Moving backward
    /// only restores values.
    /// </summary>
    public void MoveTo(double time, TweenState sequence)
    {
        // Moving from 0.5 to 1.5 over steps at 0–1 and 1–2 stops at 1, where the first completes
        // and the second starts, and then plays the second for 0.5.
        if (time < _shown)
        {
            MoveBack(time);
            return;
        }
        int changes = sequence.Changes;
        while (true)
        {
            double stop = time;
            if (_next < _steps.Count) stop = Math.Min(stop, _steps[_next].At);
            for (int i = 0; i < _next; i++)
                if (_steps[i].Run is { IsPlaying: true }) stop = Math.Min(stop, _steps[i].End);
            stop = Math.Max(stop, _shown);

            double passed = stop - _shown;
            for (int i = 0; i < _next; i++)
            {
                if (_steps[i].Run is not { IsPlaying: true } run) continue;
                // Infinite time completes an ending step exactly, whatever rounding its summed
                // frames have gathered.
                run.Forward(_steps[i].End <= stop ? double.PositiveInfinity : passed);
                if (changes != sequence.Changes) return;
            }
            _shown = stop;
            while (_next < _steps.Count && _steps[_next].At <= stop)
            {
                // _next moves on before the call, so a callback that pauses the sequence isn't
                // invoked again on resuming.
                var step = _steps[_next++];
                if (step.Run is null) sequence.InvokeCallback(step.Call);
                else step.Run.Forward(step.End <= stop ? double.PositiveInfinity : 0);
                if (changes != sequence.Changes) return;
            }
            if (stop >= time) return;
        }
    }

    void MoveBack(double time)
    {
        if (time <= 0)
        {
            Reset();
            return;
        }
        // With starts at 0, 1 and 2, going back to 0.5 prepares the last two and leaves _next at
        // 1.
        for (int i = _next - 1; i >= 0; i--)
        {
            if (_steps[i].At <= time) _steps[i].Run?.Seek(time - _steps[i].At);
            else
            {
                _steps[i].Run?.Prepare();
                _next = i;
            }
        }
        _shown = time;
    }

    /// <summary>Resets the steps in reverse order, so that the first step's start values win.</summary>
    public void Reset()
    {
        for (int i = _next - 1; i >= 0; i--) _steps[i].Run?.Prepare();
        (_next, _shown) = (0, 0);
    }

    public void BeginFromSteps()
    {
        foreach (var step in _steps)
            if (step.Run is { IsFrom: true } run) run.Begin();
    }

    public void ClearStartValues()
    {
        foreach (var step in _steps) step.Run?.ClearStartValue();
    }

    public void Kill()
    {
        foreach (var step in _steps) step.Run?.Kill();
    }

    public void Release(Stack<TweenState> free)
    {
        // Ended steps stay in the list for replay, so they are released here too; callbacks have
        // no state to release.
        foreach (var step in _steps)
            if (step.Run is { } run) Tweens.Release(run, free);
    }
}
