namespace Script.UI.Diary;

/// <summary>A small stick of its own, for a scene that doesn't use the shared <see cref="Kelvarin.Game.JoyStick"/>.</summary>
public sealed partial class DiaryJoyStick : Component, IDrag, IEndDrag
{
    /// <summary>How far the knob travels, in canvas units.</summary>
    [Stored] public int _radius = 100;

    /// <summary>The speed by the share of the way that the knob has travelled.</summary>
    [Stored] public Curve _speedCurve = new();

    Vector2 _initAnchorPos, _direction;
    float _distanceFactor;
    RectTransform _rectTransform = null!;

    /// <summary>Raised every frame while the knob is dragged, with the direction times the speed.</summary>
    public Signal<Vector2> JoyStick { get; } = new();

    protected override void OnWake()
    {
        _rectTransform = Object.Rect!;
        _initAnchorPos = _rectTransform.AnchoredPosition;
    }

    public void OnDrag(PointerEvent e)
    {
        var way = e.Position - _initAnchorPos;
        float distance = Math.Min(way.Length(), _radius);
        _direction = way == default ? default : Vector2.Normalize(way);
        _rectTransform.AnchoredPosition = _initAnchorPos + _direction * distance;
        _distanceFactor = distance / _radius;
    }

    public void OnEndDrag(PointerEvent e)
    {
        _direction = default;
        _rectTransform.AnchoredPosition = default;
    }

    protected override void OnFrame()
    {
        if (_direction != default) JoyStick.Invoke(_direction * _speedCurve.At(_distanceFactor));
    }
}
