using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum LoopType
{
    Restart,
    BackAndForth,
}

/// <summary>A tween configured in a template. Code can play it any number of times, even before the object is first active.</summary>
public abstract partial class TweenComponent : Component
{
    Tween _tween;
    bool _wasShown;

    /// <summary>Finds it among the tweens of an object: <see cref="TweenComponents.TweensNamed"/>.</summary>
    [Stored] public string Id = "";

    /// <summary>Plays when the object first becomes active.</summary>
    [Stored] public bool AutoPlay = true;

    /// <summary>Restarts each time the object becomes active.</summary>
    [Stored] public bool EachTime;

    /// <summary>Forgets its start value at the end, so that it starts from the target's current value when it is played again.</summary>
    [Stored] public bool AutoKill;

    /// <summary>In seconds.</summary>
    [Stored] public float Delay;
    [Stored] public float Duration = 1;

    /// <summary>Reads <see cref="Duration"/> as a speed: units, degrees or characters a second.</summary>
    [Stored] public bool IsSpeedBased;

    /// <summary>Ignores the time scale, as interface animations should. Off, it runs in game time.</summary>
    [Stored] public bool IsIndependentUpdate = true;

    [Stored] public Ease EaseType = Ease.OutQuad;

    /// <summary>Overrides <see cref="EaseType"/> when set.</summary>
    [Stored] public Curve? EaseCurve;

    /// <summary>The number of loops; -1 repeats forever.</summary>
    [Stored] public int Loops = 1;
    [Stored] public LoopType LoopType;

    /// <summary>The end value is an offset from the target's start value.</summary>
    [Stored] public bool IsRelative;

    // The same moments as the callbacks of Tween.
    public Signal OnStart { get; } = new();
    public Signal OnPlay { get; } = new();
    public Signal OnUpdate { get; } = new();
    public Signal OnStepComplete { get; } = new();
    public Signal OnComplete { get; } = new();
    public Signal OnRewind { get; } = new();

    public bool IsPlaying => _tween.IsPlaying;

    /// <summary>Plays forward from the current position; does nothing at the end.</summary>
    public void Play() => Ready().Play();
    public void PlayBackwards() => Ready().PlayBackwards();
    public void Pause() => _tween.Pause();

    /// <summary>
    /// Plays from the beginning, including the delay. With <paramref name="fromHere"/>, the target's current value becomes the start value.
    /// </summary>
    public void Restart(bool fromHere = false) => Ready().Restart(fromHere);

    /// <summary>Returns to the start and pauses.</summary>
    public void Rewind() => _tween.Rewind();

    /// <summary>Jumps to the end.</summary>
    public void Complete() => Ready().Complete();

    /// <summary>Stops it and leaves the target as it is, which is then the start value of the next playback.</summary>
    public void Kill() => _tween.Kill();

    /// <summary>Creates the tween; returns the default value when there is nothing to animate.</summary>
    protected abstract Tween Make();

    protected override void OnEnable()
    {
        if (EachTime) Restart();
        else if (AutoPlay && !_wasShown) Play();
        _wasShown = true;
    }

    protected override void OnDestroy() => Kill();

    Tween Ready()
    {
        if (_tween.Exists) return _tween;
        _tween = Make().Delay(Delay).Ease(EaseType).Ease(EaseCurve).Pause()
            .OnStart(OnStart.Invoke).OnPlay(OnPlay.Invoke).OnUpdate(OnUpdate.Invoke)
            .OnLoop(OnStepComplete.Invoke).OnComplete(OnComplete.Invoke).OnRewind(OnRewind.Invoke);
        if (LoopType == LoopType.BackAndForth) _tween.BackAndForth(Loops);
        else _tween.Repeat(Loops);
        if (!AutoKill) _tween.KeepAlive();
        if (!IsIndependentUpdate) _tween.OnGameTime();
        if (IsSpeedBased) _tween.SpeedBased();
        if (IsRelative) _tween.Relative();
        return _tween;
    }
}

public static class TweenComponents
{
    /// <summary>The tween components with this id on the object and below it, inactive ones included.</summary>
    public static IEnumerable<TweenComponent> TweensNamed(this SceneObject root, string id) =>
        root.GetAllInChildren<TweenComponent>().Where(tween => tween.Id == id);
}
