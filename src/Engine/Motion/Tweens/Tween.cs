using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A motion of one value, or a sequence of them. It plays by itself from the frame on in which it was made, in real time, and is over at
/// its end unless it is kept. Every call on a tween that is over does nothing, so a reference may be held for as long as one likes.
/// </summary>
public readonly struct Tween
{
    readonly TweenState? _run;
    readonly int _version;

    internal Tween(TweenState run) => (_run, _version) = (run, run.Version);

    TweenState? Run => _run is { } run && run.Version == _version ? run : null;

    /// <summary>Not over yet; a kept one stays until it is killed or its target is gone.</summary>
    public bool Exists => Run is not null;

    public bool IsPlaying => Run?.IsPlaying ?? false;

    /// <summary>Kept, and at its end.</summary>
    public bool IsComplete => Run?.IsComplete ?? false;

    internal static Tween Sequence(Destroyable owner)
    {
        var run = Tweens.Start(owner, null, 0);
        run.Steps = new TweenSteps();
        return new Tween(run);
    }

    // Settings. They belong right behind the call that makes the tween.

    /// <summary>Waits before the first round, also after a restart.</summary>
    public Tween Delay(float seconds)
    {
        Run?.SetDelay(seconds);
        return this;
    }

    /// <summary>See <see cref="Engine.Ease"/> for the strength. Without any call a tween slows down gently.</summary>
    public Tween Ease(Ease ease, float strength = 0, float fade = 0)
    {
        if (Run is { } run) (run.Ease, run.EaseStrength, run.EaseFade, run.EaseCurve) = (ease, strength, fade, null);
        return this;
    }

    /// <summary>The share of the way over the share of time, both from 0 to 1. No curve or an empty one changes nothing.</summary>
    public Tween Ease(Curve? curve)
    {
        if (Run is { } run) run.EaseCurve = curve is { Keys.Length: > 0 } ? curve : null;
        return this;
    }

    /// <summary>Each round starts anew; without a count there is no end.</summary>
    public Tween Repeat(int rounds = TweenState.Infinite) => SetRounds(rounds, false);

    /// <summary>Every second round leads back; without a count there is no end.</summary>
    public Tween BackAndForth(int rounds = TweenState.Infinite) => SetRounds(rounds, true);

    Tween SetRounds(int rounds, bool backAndForth)
    {
        if (Run is { } run) (run.Loops, run.IsBackAndForth) = (rounds < 0 ? TweenState.Infinite : Math.Max(rounds, 1), backAndForth);
        return this;
    }

    /// <summary>Stays at its end, to be played again.</summary>
    public Tween KeepAlive()
    {
        if (Run is { } run) run.IsKeptAlive = true;
        return this;
    }

    /// <summary>Slows down and stands still with the game instead of running in real time.</summary>
    public Tween OnGameTime()
    {
        if (Run is { } run) run.IsOnGameTime = true;
        return this;
    }

    /// <summary>The goal counts from where the target is at the start.</summary>
    public Tween Relative()
    {
        if (Run is { } run) run.IsRelative = true;
        return this;
    }

    /// <summary>Jumps to the goal at once and comes from there to where the target was.</summary>
    public Tween From()
    {
        if (Run is { } run) run.IsFrom = true;
        return this;
    }

    // What it tells. A later call takes the place of an earlier one; killing a tween tells nothing.

    /// <summary>Once, when it first moves.</summary>
    public Tween OnStart(Action call)
    {
        if (Run is { } run) run.OnStart = call;
        return this;
    }

    /// <summary>Whenever it sets off: at first, after a pause, and after a restart with its delay.</summary>
    public Tween OnPlay(Action call)
    {
        if (Run is { } run) run.OnPlay = call;
        return this;
    }

    /// <summary>After each change of the value.</summary>
    public Tween OnUpdate(Action call)
    {
        if (Run is { } run) run.OnUpdate = call;
        return this;
    }

    /// <summary>At the end of each round, the last one included.</summary>
    public Tween OnLoop(Action call)
    {
        if (Run is { } run) run.OnLoop = call;
        return this;
    }

    public Tween OnComplete(Action call)
    {
        if (Run is { } run) run.OnComplete = call;
        return this;
    }

    /// <summary>One caller at a time may await its end. When it is killed or its target goes first, he never goes on.</summary>
    public Awaiter WaitForCompletion() => new(this);

    public readonly struct Awaiter(Tween tween) : INotifyCompletion
    {
        public Awaiter GetAwaiter() => this;
        public bool IsCompleted => !tween.Exists || tween.IsComplete;
        public void OnCompleted(Action continuation) => tween.Run?.Waiter = continuation;
        public void GetResult() { }
    }

    // Orders. The steps of a sequence take none.

    TweenState? Free => Run is { Parent: null } run ? run : null;

    /// <summary>Forwards from where it is.</summary>
    public Tween Play()
    {
        Free?.Play();
        return this;
    }

    /// <summary>From where it is to the start, where it stays.</summary>
    public Tween PlayBackwards()
    {
        Free?.PlayBackwards();
        return this;
    }

    public Tween Pause()
    {
        Free?.Pause();
        return this;
    }

    /// <summary>From the start, its delay included; when asked, from where the target is now instead of where it was at first.</summary>
    public Tween Restart(bool fromHere = false)
    {
        Free?.Restart(fromHere);
        return this;
    }

    /// <summary>Puts the target back to the start and waits there.</summary>
    public Tween Rewind()
    {
        Free?.Rewind();
        return this;
    }

    /// <summary>Jumps to a time, counted without the delay, telling nothing on the way. It goes on from there, or stays paused.</summary>
    public Tween GoTo(float seconds)
    {
        Free?.GoTo(seconds);
        return this;
    }

    /// <summary>Jumps to the end and tells everything on the way, unless told not to. One without an end goes on.</summary>
    public void Complete(bool callbacks = true) => Free?.Complete(callbacks);

    /// <summary>Ends it where it is.</summary>
    public void Kill() => Free?.Kill();

    // Building a sequence.

    /// <summary>After everything so far.</summary>
    public Tween Append(Tween tween)
    {
        if (Adopt(tween) is { } step) Steps.Append(step, null);
        return Measured();
    }

    /// <summary>A call after everything so far.</summary>
    public Tween Append(Action call)
    {
        Steps.Append(null, call);
        return Measured();
    }

    /// <summary>Together with the step that was appended last.</summary>
    public Tween Join(Tween tween)
    {
        if (Adopt(tween) is { } step) Steps.Join(step);
        return Measured();
    }

    /// <summary>At a time of its own, in seconds from the start.</summary>
    public Tween Insert(float at, Tween tween)
    {
        if (Adopt(tween) is { } step) Steps.Insert(at, step, null);
        return Measured();
    }

    public Tween Insert(float at, Action call)
    {
        Steps.Insert(at, null, call);
        return Measured();
    }

    /// <summary>A pause after everything so far.</summary>
    public Tween Wait(float seconds)
    {
        Steps.Wait(seconds);
        return Measured();
    }

    TweenSteps Steps => Run is not { } run ? new TweenSteps()
        : run.Steps is { } steps && !run.HasStarted ? steps
        : throw new InvalidOperationException(run.Steps is null
            ? "Only a sequence has steps"
            : "A sequence takes no more steps once it has begun");

    Tween Measured()
    {
        Run?.SetDuration(Steps.Length);
        return this;
    }

    TweenState? Adopt(Tween tween)
    {
        _ = Steps;
        if (tween.Free is not { } step || step == _run) return null;
        if (Run is { } run) step.AttachToSequence(run);
        else step.Kill();
        return step.IsDead ? null : step;
    }
}
