namespace Kelvarin.Game;

/// <summary>
/// The knob of the <see cref="JoyStick"/>. Its parent is the base, which jumps to the touch and follows it beyond the radius. Its first
/// child is the touch area: the left half of the screen.
/// </summary>
[Child<Graphic>(0)]
public partial class StickButton : Component, IPointerDown, IPointerUp, IDrag, IEndDrag
{
    const float _pixelsPerUnit = 100;

    [Stored] Camera? _uiCamera;

    bool _inDrag;
    Vector2 _initPosition, _parentInitPosition, _direction;
    float _distance;
    JoyStick _joyStick = null!;
    RectTransform _parentRectTransform = null!, _rectTransform = null!;
    CanvasGroup _group = null!;
    Graphic _detectionArea = null!;

    protected override void OnWake()
    {
        _joyStick = Object.GetInParents<JoyStick>()!;
        _rectTransform = Object.Rect!;
        _parentRectTransform = Object.Parent!.Rect!;
        _group = _parentRectTransform.Object.GetInParents<CanvasGroup>()!;
        (_initPosition, _parentInitPosition) = (_rectTransform.AnchoredPosition, _parentRectTransform.AnchoredPosition);
        _detectionArea = Object.GetChildComponent<Graphic>(0)!;
        var area = _detectionArea.RectTransform;
        area.Size = new(CanvasHelper.ScreenWidth / 2, CanvasHelper.ScreenHeight);
        area.AnchoredPosition = -_parentInitPosition;
        _group.Alpha = JoyStick.InactiveAlpha;
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (_parentRectTransform.Object.Parent?.Rect is { } room && room.TryGetLocal(e.Position, out var point))
            _parentRectTransform.LocalPosition = new(point, 0);
        _group.Alpha = 1;
        _detectionArea.RaycastTarget = false;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!_parentRectTransform.TryGetLocal(e.Position, out var point)) return;
        _inDrag = true;
        float radius = _joyStick.Radius * _pixelsPerUnit, far = Vector2.Distance(point, _initPosition);
        if (far > 0) _direction = (point - _initPosition) / far;
        if (far > radius) _parentRectTransform.AnchoredPosition += _direction * (far - radius);
        float near = Math.Min(radius, far);
        _rectTransform.AnchoredPosition = _initPosition + _direction * near;
        _distance = near / _pixelsPerUnit;
    }

    protected override void OnFrame()
    {
        if (_inDrag) _joyStick.StickMove(_direction, _distance);
    }

    public void OnEndDrag(PointerEvent e) => LetGo();

    public void OnPointerUp(PointerEvent e) => Rest();

    void Rest()
    {
        _parentRectTransform.AnchoredPosition = _parentInitPosition;
        _group.Alpha = JoyStick.InactiveAlpha;
        _detectionArea.RaycastTarget = true;
    }

    /// <summary>Releases the stick, because a hidden one receives no pointer-up event.</summary>
    protected override void OnDisable()
    {
        if (_inDrag) LetGo();
        Rest();
    }

    void LetGo()
    {
        _inDrag = false;
        _rectTransform.AnchoredPosition = _initPosition;
        _joyStick.StickMoveEnd();
    }
}
