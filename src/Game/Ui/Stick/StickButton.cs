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

    bool _inDrag, _isKeyHeld;
    Vector2 _initPosition, _parentInitPosition;

    /// <summary>The distance in hundreds of canvas units.</summary>
    (Vector2 Direction, float Distance) _moveValue;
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
        area.Size = new Vector2(Screen.Width / 2, Screen.Height) / (Object.GetInParents<Canvas>()?.ScaleFactor ?? 1);
        area.AnchoredPosition = -_parentInitPosition;
        _group.Alpha = JoyStick.InactiveAlpha;
    }

    public void OnPointerDown(PointerEvent e)
    {
        if (_parentRectTransform.Object.Parent?.Rect is { } room && room.TryGetLocal(e.Position, out var point))
            _parentRectTransform.LocalPosition = new(point, 0);
        _group.Alpha = 1;
        _detectionArea.RaycastTarget = false;
        _joyStick.IsHeldByMouse = e.Pointer == InputEvent.Mouse;
    }

    public void OnDrag(PointerEvent e)
    {
        if (!_parentRectTransform.TryGetLocal(e.Position, out var point)) return;
        _inDrag = true;
        float radius = _joyStick.Radius * _pixelsPerUnit, far = Vector2.Distance(point, _initPosition);
        var direction = far > 0 ? (point - _initPosition) / far : _moveValue.Direction;
        if (far > radius) _parentRectTransform.AnchoredPosition += direction * (far - radius);
        float near = Math.Min(radius, far);
        _rectTransform.AnchoredPosition = _initPosition + direction * near;
        _moveValue = (direction, near / _pixelsPerUnit);
    }

    protected override void OnFrame()
    {
        if (_inDrag) _joyStick.StickMove(_moveValue.Direction, _moveValue.Distance);
        else FollowKeys();
    }

    protected override void OnFirstFrame() => KeyHint.Show(_parentRectTransform.Object, "WASD");

    /// <summary>The arrows and WASD steer at full strength, unless a thumb does.</summary>
    void FollowKeys()
    {
        var direction = World.Input.KeyDirection;
        if (direction != default && KeyFocus.Reaches(_parentRectTransform))
        {
            _isKeyHeld = true;
            _group.Alpha = 1;
            _rectTransform.AnchoredPosition = _initPosition + direction * (_joyStick.Radius * _pixelsPerUnit);
            _joyStick.StickMove(direction, _joyStick.Radius);
        }
        else if (_isKeyHeld)
        {
            LetGo();
            Rest();
        }
    }

    public void OnEndDrag(PointerEvent e) => LetGo();

    public void OnPointerUp(PointerEvent e) => Rest();

    void Rest()
    {
        _parentRectTransform.AnchoredPosition = _parentInitPosition;
        _group.Alpha = JoyStick.InactiveAlpha;
        _detectionArea.RaycastTarget = true;
        _joyStick.IsHeldByMouse = false;
    }

    /// <summary>Releases the stick, because a hidden one receives no pointer-up event.</summary>
    protected override void OnDisable()
    {
        if (_inDrag || _isKeyHeld) LetGo();
        Rest();
    }

    void LetGo()
    {
        _inDrag = _isKeyHeld = false;
        _rectTransform.AnchoredPosition = _initPosition;
        _joyStick.StickMoveEnd();
    }
}
