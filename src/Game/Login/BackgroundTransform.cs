namespace Script.UI.Login;

/// <summary>Where a moving picture goes.</summary>
public enum State { UP, Down }

public enum CaptionType
{
    /// <summary>It is seen at once and passes half the way first.</summary>
    Normal,

    /// <summary>It comes in from outside.</summary>
    Special,
}

/// <summary>Lets a tall picture pass by without end, slowly.</summary>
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
        else _tween = _rT.MoveYTo(0, MoveSpeed).Ease(Ease.Linear).OnComplete(ChangePos).KeepAlive();
    }

    void ChangePos()
    {
        _tween.Kill();
        _rT.AnchoredPosition = _rT.AnchoredPosition with { Y = _startPos };
        _tween = _rT.MoveYTo(0, MoveSpeed * 2).Ease(Ease.Linear).Repeat().KeepAlive();
    }

    protected override void OnEnable() => _tween.Play();
    protected override void OnDisable() => _tween.Pause();
}
