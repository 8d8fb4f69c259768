namespace Script.UI.Login;

/// <summary>The direction in which a background scrolls.</summary>
public enum State { UP, Down }

public enum CaptionType
{
    /// <summary>Starts on screen, so its first pass covers half the distance.</summary>
    Normal,

    /// <summary>Starts off screen.</summary>
    Special,
}

/// <summary>Scrolls a tall picture slowly in an endless loop.</summary>
public partial class BackgroundTransform : Kelvarin.Game.AssetRepeaterWidget
{
    /// <summary>Seconds for one screen height.</summary>
    [Stored] public float MoveSpeed = 20;
    [Stored] public State MoveState = State.Down;
    [Stored] public CaptionType Type;

    RectTransform _rT = null!;
    float _startPos;
    Tween _tween;

    protected override void OnFirstFrame()
    {
        _rT = Object.Rect!;
        _startPos = Screen.Height * (MoveState == State.Down ? 2 : -2);
        if (Type == CaptionType.Special) ChangePos();
        else StartPlay();
    }

    void StartPlay() => _tween = _rT.MoveYTo(0, MoveSpeed).Ease(Ease.Linear).OnComplete(ChangePos).KeepAlive();

    void ChangePos()
    {
        _tween.Kill();
        _rT.AnchoredPosition = _rT.AnchoredPosition with { Y = _startPos };
        LoopPlay();
    }

    void LoopPlay() => _tween = _rT.MoveYTo(0, MoveSpeed * 2).Ease(Ease.Linear).Repeat().KeepAlive();

    protected override void OnEnable() => _tween.Play();
    protected override void OnDisable() => _tween.Pause();
}
