using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum LoopType
{
    Restart,
    BackAndForth,
}

/// <summary>
/// A tween that is set up in a template and played by code, as often as it likes, also before the object has been shown.
/// </summary>
public abstract partial class TweenComponent : Component
{
    Tween _tween;
    bool _wasShown;

    /// <summary>Starts when the object is first shown.</summary>
    [Stored] public bool AutoPlay = true;

    /// <summary>Starts anew each time the object is shown.</summary>
    [Stored] public bool EachTime;

    /// <summary>In seconds.</summary>
    [Stored] public float Delay;
    [Stored] public float Duration = 1;
    [Stored] public Ease EaseType = Ease.OutQuad;

    /// <summary>Takes the place of <see cref="EaseType"/>.</summary>
    [Stored] public Curve? EaseCurve;

    /// <summary>-1 for no end.</summary>
    [Stored] public int Loops = 1;
    [Stored] public LoopType LoopType;

    /// <summary>The goal counts from where the target stands at the start.</summary>
    [Stored] public bool IsRelative;

    public Signal OnComplete { get; } = new();

    public bool IsPlaying => _tween.IsPlaying;

    /// <summary>Forwards from where it is; at its end it stays.</summary>
    public void Play() => Ready().Play();
    public void PlayBackwards() => Ready().PlayBackwards();
    public void Pause() => _tween.Pause();

    /// <summary>From the start, with its delay; when asked, from where the target is now instead of where it was at first.</summary>
    public void Restart(bool fromHere = false) => Ready().Restart(fromHere);

    /// <summary>Back to the start, where it waits.</summary>
    public void Rewind() => _tween.Rewind();

    /// <summary>To the end at once.</summary>
    public void Complete() => Ready().Complete();

    /// <summary>Nothing when there is nothing to move.</summary>
    protected abstract Tween Make();

    protected override void OnEnable()
    {
        if (EachTime) Restart();
        else if (AutoPlay && !_wasShown) Play();
        _wasShown = true;
    }

    protected override void OnDestroy() => _tween.Kill();

    Tween Ready()
    {
        if (_tween.Exists) return _tween;
        _tween = Make().Delay(Delay).Ease(EaseType).Ease(EaseCurve).OnComplete(OnComplete.Invoke).KeepAlive().Pause();
        if (LoopType == LoopType.BackAndForth) _tween.BackAndForth(Loops);
        else _tween.Repeat(Loops);
        if (IsRelative) _tween.Relative();
        return _tween;
    }
}
