using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A tween's settings and its place in time. Ended ones are used again; a <see cref="Tween"/> notices by the version.
/// Any callback may stop, restart or end the tween that calls it: then the step under way ends there.
/// </summary>
sealed class TweenState
{
    public const int Infinite = -1;

    // What it does.
    public Tweens Tweens = null!;
    public object Target = null!;
    public TweenValue? Value;
    public Vector4 EndValue, From, To;
    public object? Extra;
    public TweenSteps? Steps;
    public TweenState? Parent;
    public double Duration, Delay;
    public int Loops;
    public Ease Ease;
    public float EaseStrength, EaseFade;
    public Curve? EaseCurve;
    public bool IsBackAndForth, IsKeptAlive, IsOnGameTime, IsFrom, IsRelative;
    public Action? OnStart, OnPlay, OnUpdate, OnLoop, OnComplete, Waiter;

    // Where it is.
    public int Version { get; private set; }
    public bool IsDead { get; private set; }
    public bool IsPlaying { get; private set; }
    public bool IsComplete { get; private set; }

    /// <summary>Was told to play in this frame: time runs from the next one on.</summary>
    public bool IsNew { get; set; }

    int _changes, _round;
    double _delayLeft, _time;
    bool _isBackwards, _hasBegun, _hasStarted, _isSettingOff, _isAtRoundEnd;

    /// <summary>Rises whenever somebody takes over: whoever sees it rise leaves off.</summary>
    public int Changes => Parent?.Changes ?? _changes;

    public bool HasStarted => _hasStarted;

    /// <summary>With its delay and all rounds.</summary>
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
        Version++;
        _changes++;
        Steps?.Kill();
        Tweens.HasDead = true;
    }

    /// <summary>Drops all it held, before it is used again.</summary>
    public void Clear()
    {
        Target = null!;
        (Value, Extra, Steps, Parent, EaseCurve) = (null, null, null, null, null);
        OnStart = OnPlay = OnUpdate = OnLoop = OnComplete = Waiter = null;
        (Delay, EaseStrength, EaseFade, EndValue) = (0, 0, 0, default);
        IsBackAndForth = IsKeptAlive = IsOnGameTime = IsFrom = IsRelative = false;
        (_round, _time, _delayLeft) = (0, 0, 0);
        _hasBegun = _hasStarted = _isAtRoundEnd = IsComplete = false;
    }

    /// <summary>Less than a thousandth of a second is none.</summary>
    public void SetDuration(double seconds) => Duration = seconds >= 0.001 ? seconds : 0;

    public void SetDelay(float seconds)
    {
        double delay = seconds > 0 ? seconds : 0;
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
        if (IsPlaying && _isBackwards) return;
        if (_hasBegun) SetOff(backwards: true);
        else Pause();
    }

    void SetOff(bool backwards)
    {
        _changes++;
        _isBackwards = backwards;
        IsPlaying = _isSettingOff = true;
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
        if (fromHere) ClearStartValue();
        Rewind();
        SetOff(backwards: false);
    }

    /// <summary>Where it started out counts no more; the next start looks anew.</summary>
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
        if (IsComplete || Loops == Infinite) return;
        _changes++;
        _isBackwards = false;
        IsPlaying = true;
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

    /// <summary>One frame's step. What a setter throws ends the tween.</summary>
    public void Advance(double seconds)
    {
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

    /// <summary>Moves on, telling everything that lies on the way in its order.</summary>
    public void Forward(double seconds)
    {
        if (Parent is not null && Tweens.IsDestroyed(Target))
        {
            IsPlaying = false;
            return;
        }
        if (_delayLeft > 0)
        {
            if (IsFrom && !_hasBegun) Begin();
            _delayLeft -= seconds;
            if (_delayLeft > 0) return;
            seconds = -_delayLeft;
            _delayLeft = 0;
        }
        if (!TellSettingOff()) return;
        Begin();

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
            if (seconds <= 0 && !IsLastRound) return;
        }
    }

    bool IsLastRound => Duration <= 0 || (Loops != Infinite && _round + 1 >= Loops);

    void Finish()
    {
        IsPlaying = false;
        IsComplete = true;
        (var waiter, Waiter) = (Waiter, null);
        if (InvokeCallback(OnComplete) && !IsKeptAlive && Parent is null) Kill();
        InvokeCallback(waiter);
    }

    /// <summary>Moves towards the start and rests there. Only updates are told.</summary>
    void Backward(double seconds)
    {
        if (!TellSettingOff()) return;
        while (true)
        {
            _time -= seconds;
            seconds = -_time;
            _time = Math.Max(_time, 0);
            if (!Show() || !InvokeCallback(OnUpdate) || seconds < 0) return;
            if (_round == 0)
            {
                IsPlaying = false;
                _delayLeft = Delay;
                return;
            }
            _round--;
            _time = Duration;
            if (!IsBackAndForth) MoveStepsToEnd();
        }
    }

    public void AttachToSequence(TweenState sequence)
    {
        if (Loops == Infinite)
        {
            Log.Warning($"A tween of {Target} has no end; in a sequence it plays one round");
            Loops = 1;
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

    /// <summary>Called by the sequence that it is a step of, with the time since that step.</summary>
    public void Seek(double time)
    {
        _delayLeft = Math.Max(0, Delay - time);
        if (!_hasBegun) return;
        Place(time - Delay);
        IsComplete = _isAtRoundEnd && IsLastRound;
        IsPlaying = !IsComplete;
        _isSettingOff = false;
    }

    /// <summary>As a step of a sequence: back before its start, ready to go.</summary>
    public void Prepare()
    {
        Rewind();
        (IsPlaying, IsNew, _isSettingOff) = (true, false, true);
    }

    void Place(double time)
    {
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

    /// <summary>Takes the value from which it sets out.</summary>
    public void Begin()
    {
        if (_hasBegun) return;
        _hasBegun = true;
        Value?.Begin(this);
        Steps?.BeginFromSteps();
        if (IsFrom) Value?.Show(this, 0);
    }

    /// <summary>False when a step of the sequence took over.</summary>
    bool Show()
    {
        float way = Duration > 0 ? (float)(_time / Duration) : _isAtRoundEnd ? 1 : 0;
        bool leadsBack = IsBackAndForth && (_round & 1) == 1;
        if (leadsBack) way = 1 - way;
        way = EaseCurve is null ? Ease.At(way, EaseStrength, EaseFade) : EaseCurve.At(way);
        if (Steps is null)
        {
            if (!Tweens.IsDestroyed(Target)) Value!.Show(this, way);
            return true;
        }
        if (way <= 0 && (leadsBack || _isBackwards))
        {
            // Steps at the very start are taken back as well.
            Steps.Reset();
            return true;
        }
        int changes = Changes;
        Steps.MoveTo(way == 1 ? Duration : way * Duration, this);
        return changes == Changes;
    }

    bool TellSettingOff()
    {
        if (!_isSettingOff) return true;
        _isSettingOff = false;
        bool isFirst = !_hasStarted;
        _hasStarted = true;
        return (!isFirst || InvokeCallback(OnStart)) && InvokeCallback(OnPlay);
    }

    /// <summary>False when the callback took over.</summary>
    public bool InvokeCallback(Action? callback)
    {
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
