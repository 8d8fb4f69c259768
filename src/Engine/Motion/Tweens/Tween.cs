using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Handle to a tween or a sequence. It starts in the frame it was created, runs in real time and is killed at its end unless it is kept
/// alive. Calls on a killed tween do nothing, so the handle is always safe to keep.
/// </summary>
public readonly struct Tween
{
    readonly TweenState? _run;
    readonly int _version;

    internal Tween(TweenState run) => (_run, _version) = (run, run.Version);

    TweenState? Run => _run is { } run && run.Version == _version ? run : null;

    /// <summary>
    /// False once the tween has been killed. One that is kept alive exists until <see cref="Kill"/> or until its target is destroyed.
    /// </summary>
    public bool Exists => Run is not null;

    public bool IsPlaying => Run?.IsPlaying ?? false;

    /// <summary>True for a tween that is kept alive and has reached its end.</summary>
    public bool IsComplete => Run?.IsComplete ?? false;

    internal static Tween Sequence(Destroyable owner)
    {
        var run = Tweens.Start(owner, null, 0);
        run.Steps = new TweenSteps();
        return new Tween(run);
    }

    // Settings: chain them directly after the call that creates the tween.

    /// <summary>Waits before the first loop, also after a restart.</summary>
    public Tween Delay(float seconds)
    {
        Run?.SetDelay(seconds);
        return this;
    }

    /// <summary>Sets the easing; see <see cref="Engine.Ease"/> for the strength. The default is a gentle ease-out.</summary>
    public Tween Ease(Ease ease, float strength = 0, float fade = 0)
    {
        if (Run is { } run) (run.Ease, run.EaseStrength, run.EaseFade, run.EaseCurve) = (ease, strength, fade, null);
        return this;
    }

    /// <summary>Eases along a curve of progress over time, both from 0 to 1. A null or empty curve is ignored.</summary>
    public Tween Ease(Curve? curve)
    {
        if (Run is { } run) run.EaseCurve = curve is { Keys.Length: > 0 } ? curve : null;
        return this;
    }

    /// <summary>Loops from the start; forever if no count is given.</summary>
    public Tween Repeat(int rounds = TweenState.Infinite) => SetRounds(rounds, false);

    /// <summary>Loops with every second loop reversed; forever if no count is given.</summary>
    public Tween BackAndForth(int rounds = TweenState.Infinite) => SetRounds(rounds, true);

    Tween SetRounds(int rounds, bool backAndForth)
    {
        if (Run is { } run) (run.Loops, run.IsBackAndForth) = (rounds < 0 ? TweenState.Infinite : Math.Max(rounds, 1), backAndForth);
        return this;
    }

    /// <summary>Keeps the tween after it completes, so that it can be played again.</summary>
    public Tween KeepAlive()
    {
        if (Run is { } run) run.IsKeptAlive = true;
        return this;
    }

    /// <summary>Uses game time, which can be scaled or paused, instead of real time.</summary>
    public Tween OnGameTime()
    {
        if (Run is { } run) run.IsOnGameTime = true;
        return this;
    }

    /// <summary>
    /// Reads the duration as a speed: units, degrees or characters a second. The way is measured when the tween starts; in a sequence,
    /// when it is added.
    /// </summary>
    public Tween SpeedBased()
    {
        if (Run is { } run) run.Speed = run.Duration;
        return this;
    }

    /// <summary>Treats the end value as an offset from the start value.</summary>
    public Tween Relative()
    {
        if (Run is { } run) run.IsRelative = true;
        return this;
    }

    /// <summary>Jumps to the end value immediately and animates from there to the target's previous value.</summary>
    public Tween From()
    {
        if (Run is { } run) run.IsFrom = true;
        return this;
    }

    // Callbacks. A later call replaces the earlier callback; killing a tween invokes none.

    /// <summary>Called once, when the tween first advances.</summary>
    public Tween OnStart(Action call)
    {
        if (Run is { } run) run.OnStart = call;
        return this;
    }

    /// <summary>Called whenever playback begins: at first, after a pause, and after a restart's delay.</summary>
    public Tween OnPlay(Action call)
    {
        if (Run is { } run) run.OnPlay = call;
        return this;
    }

    /// <summary>Called after each change of the value.</summary>
    public Tween OnUpdate(Action call)
    {
        if (Run is { } run) run.OnUpdate = call;
        return this;
    }

    /// <summary>Called at the end of each loop, including the last.</summary>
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

    /// <summary>Called when the tween is back at its start: rewound, or played backwards.</summary>
    public Tween OnRewind(Action call)
    {
        if (Run is { } run) run.OnRewind = call;
        return this;
    }

    /// <summary>
    /// Awaits completion; only one caller at a time. If the tween is killed or its target destroyed first, the await never returns.
    /// </summary>
    public Awaiter WaitForCompletion() => new(this);

    public readonly struct Awaiter(Tween tween) : INotifyCompletion
    {
        public Awaiter GetAwaiter() => this;
        public bool IsCompleted => !tween.Exists || tween.IsComplete;
        public void OnCompleted(Action continuation) => tween.Run?.Waiter = continuation;
        public void GetResult() { }
    }

    // Playback control. These calls do nothing on a tween that belongs to a sequence.

    TweenState? Free => Run is { Parent: null } run ? run : null;

    /// <summary>Plays forward from the current position.</summary>
    public Tween Play()
    {
        Free?.Play();
        return this;
    }

    /// <summary>Plays backward from the current position and stops at the start.</summary>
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

    /// <summary>
    /// Plays from the beginning, including the delay. With <paramref name="fromHere"/>, the target's current value becomes the start value.
    /// </summary>
    public Tween Restart(bool fromHere = false)
    {
        Free?.Restart(fromHere);
        return this;
    }

    /// <summary>Resets the target to the start value and pauses.</summary>
    public Tween Rewind()
    {
        if (Free is not { } run) return this;
        run.Rewind();
        if (run.HasStarted) run.InvokeCallback(run.OnRewind);
        return this;
    }

    /// <summary>Seeks to a time (not counting the delay) without invoking callbacks. The tween stays playing or paused.</summary>
    public Tween GoTo(float seconds)
    {
        Free?.GoTo(seconds);
        return this;
    }

    /// <summary>Jumps to the end, optionally invoking the callbacks on the way. An infinite tween keeps running.</summary>
    public void Complete(bool callbacks = true) => Free?.Complete(callbacks);

    /// <summary>Stops the tween for good and leaves the target as it is.</summary>
    public void Kill() => Free?.Kill();

    // Building a sequence.

    /// <summary>Adds a tween at the end of this sequence.</summary>
    public Tween Append(Tween tween)
    {
        if (Adopt(tween) is { } step) Steps.Append(step, null);
        return Measured();
    }

    /// <summary>Adds a callback at the end of this sequence.</summary>
    public Tween Append(Action call)
    {
        Steps.Append(null, call);
        return Measured();
    }

    /// <summary>Adds a tween that starts together with the last appended step.</summary>
    public Tween Join(Tween tween)
    {
        if (Adopt(tween) is { } step) Steps.Join(step);
        return Measured();
    }

    /// <summary>Adds a tween at a time, in seconds from the sequence's start.</summary>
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

    /// <summary>Adds a pause at the end of this sequence.</summary>
    public Tween Wait(float seconds)
    {
        Steps.Wait(seconds);
        return Measured();
    }

    TweenSteps Steps => Run is not { } run ? new TweenSteps()
        : run.Steps is { } steps && !run.HasStarted ? steps
        : throw new InvalidOperationException(run.Steps is null
            ? "Only a sequence has steps"
            : "Steps can't be added to a sequence after it has started");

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
