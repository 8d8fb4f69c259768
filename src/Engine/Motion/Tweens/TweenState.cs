/*
 * Moves one tween through its delay and rounds, forwards, backwards or straight to a given time.
 * Frame updates enter through Advance, which picks Forward or Backward; both change the position
 * and call Show, which eases it and passes it to Value or, for a sequence, to Steps. Direct jumps
 * go through Place, which shows the position with callbacks suppressed. Begin has to capture the
 * start value before a position is shown. Playback commands raise a change count, which updates
 * compare around callbacks to learn whether they must stop.
 */
using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A tween's settings and playback state. Instances are pooled; a <see cref="Tween"/> handle detects reuse by the version. Any callback may
/// stop, restart or kill its own tween, which aborts the current update.
/// </summary>
sealed class TweenState
{
    public const int Infinite = -1;

    // Settings.
    public Tweens Tweens = null!;
    public object Target = null!;
    public TweenValue? Value;
    public Vector4 EndValue, From, To;
    public object? Extra;
    public TweenSteps? Steps;
    public TweenState? Parent;
    public double Duration, Delay;

    /// <summary>When above 0, decides the duration at the start of the tween.</summary>
    public double Speed;
    public int Loops;
    public Ease Ease;
    public float EaseStrength, EaseFade;
    public Curve? EaseCurve;
    public bool IsBackAndForth, IsKeptAlive, IsOnGameTime, IsFrom, IsRelative;
    public Action? OnStart, OnPlay, OnUpdate, OnLoop, OnComplete, OnRewind, Waiter;

    // Playback state.
    public int Version { get; private set; }
    public bool IsDead { get; private set; }
    public bool IsPlaying { get; private set; }
    public bool IsComplete { get; private set; }

    /// <summary>Started in this frame; time advances from the next frame on.</summary>
    public bool IsNew { get; set; }

    int _changes, _round;
    /// <summary>
    /// _time is the position within the current round, from 0 to Duration; it also grows in
    /// reversed rounds, which Show mirrors.
    /// </summary>
    double _delayLeft, _time;
    /// <summary>
    /// _hasBegun means that the start value is captured, _hasStarted that the start callbacks have
    /// come due; GoTo can bring about the first without the second.
    /// </summary>
    bool _isBackwards, _hasBegun, _hasStarted, _isSettingOff, _isAtRoundEnd;

    /// <summary>Incremented by every playback command, so that an update can detect that a callback interfered.</summary>
    public int Changes => Parent?.Changes ?? _changes;

    public bool HasStarted => _hasStarted;

    /// <summary>Total length, including the delay and all loops.</summary>
    public double Length => Delay + Duration * Math.Max(Loops, 1);

    public void Rent(Tweens tweens, object target, TweenValue? value, double duration)
    {
        (Tweens, Target, Value) = (tweens, target, value);
        SetDuration(duration);
        Loops = 1;
        Ease = value is null ? Ease.Linear : Ease.OutQuad;
        IsDead = false;
        SetOff(backwards: false);
    }

    public void Kill()
    {
        if (IsDead) return;
        IsDead = true;
        IsPlaying = false;
        // The new version makes existing handles stale, and the new change count makes an update
        // that is waiting on a callback return.
        Version++;
        _changes++;
        Steps?.Kill();
        Tweens.HasDead = true;
    }

    /// <summary>Clears all references before the instance is reused.</summary>
    public void Clear()
    {
        Target = null!;
        (Value, Extra, Steps, Parent, EaseCurve) = (null, null, null, null, null);
        OnStart = OnPlay = OnUpdate = OnLoop = OnComplete = OnRewind = Waiter = null;
        (Delay, Speed, EaseStrength, EaseFade, EndValue) = (0, 0, 0, 0, default);
        IsBackAndForth = IsKeptAlive = IsOnGameTime = IsFrom = IsRelative = false;
        (_round, _time, _delayLeft) = (0, 0, 0);
        // Version isn't reset with the rest, because an old handle could then match the reused
        // instance.
        _hasBegun = _hasStarted = _isAtRoundEnd = IsComplete = false;
    }

    /// <summary>Durations under a millisecond count as 0.</summary>
    public void SetDuration(double seconds) => Duration = seconds >= 0.001 ? seconds : 0;

    public void SetDelay(float seconds)
    {
        double delay = seconds > 0 ? seconds : 0;
        // Until the first start, the remaining delay follows the setting; after that, a new delay
        // applies once the tween is back at its start.
        if (!_hasStarted) _delayLeft = delay;
        Delay = delay;
    }

    public void Play()
    {
        if (IsComplete || (IsPlaying && !_isBackwards)) return;
        SetOff(backwards: false);
    }

    public void PlayBackwards()
    {
        // Without a captured start value there is nothing to play back to, so such a tween only
        // pauses.
        if (IsPlaying && _isBackwards) return;
        if (_hasBegun) SetOff(backwards: true);
        else Pause();
    }

    void SetOff(bool backwards)
    {
        _changes++;
        _isBackwards = backwards;
        IsPlaying = _isSettingOff = true;
        // With the round end still marked, a later forward run would finish or skip to the next
        // round at once.
        if (backwards) IsComplete = _isAtRoundEnd = false;
        Tweens.AddNew(this);
    }

    public void Pause()
    {
        if (!IsPlaying) return;
        _changes++;
        IsPlaying = false;
    }

    public void Rewind()
    {
        _changes++;
        if (_hasBegun) Place(0);
        Steps?.Reset();
        (_round, _time, _delayLeft) = (0, 0, Delay);
        IsPlaying = IsComplete = _isAtRoundEnd = false;
    }

    public void Restart(bool fromHere)
    {
        // The start value must go first: Rewind then leaves the target where it is, and Begin
        // captures that value. In the other order, the target would already have jumped back.
        if (fromHere) ClearStartValue();
        Rewind();
        SetOff(backwards: false);
    }

    /// <summary>Discards the start value, so that the next start reads it again.</summary>
    public void ClearStartValue()
    {
        _hasBegun = false;
        Steps?.ClearStartValues();
    }

    public void GoTo(double time)
    {
        _changes++;
        Begin();
        _delayLeft = 0;
        Place(time);
    }

    public void Complete(bool callbacks)
    {
        // Forward is given infinite time below, and without a last round it would never leave its
        // loop.
        if (IsComplete || Loops == Infinite) return;
        _changes++;
        _isBackwards = false;
        IsPlaying = true;
        // A counter instead of a flag, since Place suppresses callbacks too and the two can nest.
        if (!callbacks) Tweens.SuppressCallbacks++;
        try
        {
            Forward(double.PositiveInfinity);
        }
        finally
        {
            if (!callbacks) Tweens.SuppressCallbacks--;
        }
    }

    /// <summary>Advances by one frame. A setter that throws kills the tween.</summary>
    public void Advance(double seconds)
    {
        // Errors in callbacks are already caught in InvokeCallback. One from a step's setter
        // passes up through Forward of its sequence, so it ends the whole sequence.
        try
        {
            if (_isBackwards) Backward(seconds);
            else Forward(seconds);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"A tween of {Target}");
            Kill();
        }
    }

    /// <summary>Advances and invokes the callbacks on the way in order.</summary>
    public void Forward(double seconds)
    {
        // A step whose target is gone just stops, and the rest of its sequence plays on.
        if (Parent is not null && Tweens.IsDestroyed(Target))
        {
            IsPlaying = false;
            return;
        }
        if (_delayLeft > 0)
        {
            // A From tween jumps to its starting position at once, not after the delay.
            if (IsFrom && !_hasBegun) Begin();
            _delayLeft -= seconds;
            if (_delayLeft > 0) return;
            // Time beyond the delay goes into the first round: with 0.1 s left and a frame of 0.25
            // s, 0.15 s are played.
            seconds = -_delayLeft;
            _delayLeft = 0;
        }
        if (!InvokeStartCallbacks()) return;
        Begin();

        // Each pass plays up to one round's end. With Duration 1, _time 0.8 and 0.5 s to play, the
        // first pass shows the end and invokes OnLoop, and the second shows the next round at 0.3.
        while (true)
        {
            if (_isAtRoundEnd)
            {
                if (IsLastRound)
                {
                    Finish();
                    return;
                }
                _isAtRoundEnd = false;
                _round++;
                _time = 0;
                // A repeated round needs its steps back before their start; a reversed round plays
                // them back from where they are.
                if (!IsBackAndForth) Steps?.Reset();
            }
            _time += seconds;
            if (_time < Duration)
            {
                if (Show()) InvokeCallback(OnUpdate);
                return;
            }
            seconds = _time - Duration;
            _time = Duration;
            _isAtRoundEnd = true;
            if (!Show() || !InvokeCallback(OnUpdate) || !InvokeCallback(OnLoop)) return;
            // Landing exactly on a round's end keeps the end value visible until the next update,
            // but the last round goes on to Finish now.
            if (seconds <= 0 && !IsLastRound) return;
        }
    }

    /// <summary>
    /// A duration of 0 always counts as the last round, or an infinite repeat of it would never
    /// leave the loop in Forward.
    /// </summary>
    bool IsLastRound => Duration <= 0 || (Loops != Infinite && _round + 1 >= Loops);

    /// <summary>
    /// The waiter is taken out before OnComplete runs, so that playing the tween again can't resume
    /// it twice.
    /// </summary>
    void Finish()
    {
        IsPlaying = false;
        IsComplete = true;
        (var waiter, Waiter) = (Waiter, null);
        // If OnComplete restarted the tween, it must live on. A step also survives, since its
        // sequence may play it again.
        if (InvokeCallback(OnComplete) && !IsKeptAlive && Parent is null) Kill();
        InvokeCallback(waiter);
    }

    /// <summary>Moves towards the start and stops there. Invokes only the update callback.</summary>
    void Backward(double seconds)
    {
        if (!InvokeStartCallbacks()) return;
        while (true)
        {
            // The overshoot carries into the previous round: from _time 0.2, going back 0.5 s
            // shows 0 and leaves 0.3 s to take off that round's end.
            _time -= seconds;
            seconds = -_time;
            _time = Math.Max(_time, 0);
            if (!Show() || !InvokeCallback(OnUpdate) || seconds < 0) return;
            if (_round == 0)
            {
                IsPlaying = false;
                _delayLeft = Delay;
                InvokeCallback(OnRewind);
                return;
            }
            _round--;
            _time = Duration;
            // The steps stand at their start here, but the previous round is entered from its end.
            if (!IsBackAndForth) MoveStepsToEnd();
        }
    }

    public void AttachToSequence(TweenState sequence)
    {
        if (Loops == Infinite)
        {
            Log.Warning($"A tween of {Target} loops forever; in a sequence it plays only once");
            Loops = 1;
        }
        // The sequence needs a fixed length when the step is added, so the speed becomes a
        // duration now. Clearing it keeps Begin from measuring again.
        if (Speed > 0)
        {
            CaptureValues();
            Speed = 0;
        }
        Parent = sequence;
        Prepare();
        Tweens.HasDead = true;
    }

    void MoveStepsToEnd()
    {
        Tweens.SuppressCallbacks++;
        Steps?.MoveTo(Duration, this);
        Tweens.SuppressCallbacks--;
    }

    /// <summary>Called by the parent sequence with the time since this step's start.</summary>
    public void Seek(double time)
    {
        _delayLeft = Math.Max(0, Delay - time);
        // A step that never captured a start value has nothing to show, so only its delay is
        // adjusted.
        if (!_hasBegun) return;
        Place(time - Delay);
        // A finished step becomes playable again if the time falls inside it, so that moving
        // forward picks it up.
        IsComplete = _isAtRoundEnd && IsLastRound;
        IsPlaying = !IsComplete;
        _isSettingOff = false;
    }

    /// <summary>Resets a sequence step to just before its start.</summary>
    public void Prepare()
    {
        // Rewind clears IsPlaying, so the flags are set after it. They let the sequence advance
        // the step and OnPlay be invoked again.
        Rewind();
        (IsPlaying, IsNew, _isSettingOff) = (true, false, true);
    }

    /// <summary>
    /// With Duration 2 and 3 loops, time 3 gives round 1 at 1, and time 4 gives round 2 at 0. Time
    /// 7 is cut to 6, the end of round 2. Negative times show the start.
    /// </summary>
    void Place(double time)
    {
        // The cap leaves room for the _round + 1 in IsLastRound.
        int round = Duration > 0 && time > 0 ? (int)Math.Min(time / Duration, int.MaxValue - 1) : 0;
        if (Loops != Infinite && round >= Loops) (round, time) = (Loops - 1, Loops * Duration);
        if (round != _round && !IsBackAndForth) Steps?.Reset();
        _round = round;
        _time = Math.Clamp(time - round * Duration, 0, Duration);
        _isAtRoundEnd = Duration > 0 ? _time >= Duration : time > 0;
        IsComplete = false;
        Tweens.SuppressCallbacks++;
        try
        {
            Show();
        }
        finally
        {
            Tweens.SuppressCallbacks--;
        }
    }

    /// <summary>Captures the start value.</summary>
    public void Begin()
    {
        if (_hasBegun) return;
        _hasBegun = true;
        CaptureValues();
        // From steps take their starting position when the sequence begins, not when their turn
        // comes.
        Steps?.BeginFromSteps();
        if (IsFrom) Value?.Show(this, 0);
    }

    void CaptureValues()
    {
        if (Value is null) return;
        Value.Begin(this);
        if (Speed > 0 && Value.Distance(this) is { } distance) SetDuration(distance / Speed);
    }

    /// <summary>Applies the current value. Returns false if a step's callback interfered.</summary>
    bool Show()
    {
        float progress = Duration > 0 ? (float)(_time / Duration) : _isAtRoundEnd ? 1 : 0;
        bool leadsBack = IsBackAndForth && (_round & 1) == 1;
        // Mirroring before easing makes the way back retrace the same curve: a quarter into a
        // reversed round shows the value at 0.75.
        if (leadsBack) progress = 1 - progress;
        progress = EaseCurve is null ? Ease.At(progress, EaseStrength, EaseFade) : EaseCurve.At(progress);
        if (Steps is null)
        {
            if (!Tweens.IsDestroyed(Target)) Value!.Show(this, progress);
            return true;
        }
        if (progress <= 0 && (leadsBack || _isBackwards))
        {
            // Steps at time 0 must be reset too.
            Steps.Reset();
            return true;
        }
        int changes = Changes;
        // The end is passed as Duration itself, so that rounding can't leave the last step short
        // of it.
        Steps.MoveTo(progress == 1 ? Duration : progress * Duration, this);
        return changes == Changes;
    }

    bool InvokeStartCallbacks()
    {
        if (!_isSettingOff) return true;
        // Cleared before the callbacks, so that a restart from within one can set it again.
        _isSettingOff = false;
        bool isFirst = !_hasStarted;
        _hasStarted = true;
        return (!isFirst || InvokeCallback(OnStart)) && InvokeCallback(OnPlay);
    }

    /// <summary>Returns false if the callback stopped, restarted or killed the tween.</summary>
    public bool InvokeCallback(Action? callback)
    {
        // A suppressed callback counts as undisturbed, so the update goes on.
        if (callback is null || Tweens.SuppressCallbacks > 0) return true;
        int changes = Changes;
        try
        {
            callback();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"A callback in a tween of {Target}");
        }
        return changes == Changes;
    }
}
