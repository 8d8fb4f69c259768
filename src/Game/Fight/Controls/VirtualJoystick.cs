namespace Kelvarin.Game.Fight;

/// <summary>
/// The knob of the stick that turns the view. Letting go of it fires. Its parent fills the screen, so that its place is a point on the
/// screen. The arrows and WASD turn the view too.
/// </summary>
public sealed partial class VirtualJoystick : Selectable, IDrag
{
    [Stored] Transform _targetTransform;

    /// <summary>The picture around the knob, which comes and goes with it.</summary>
    [Stored] SceneObject _base;

    /// <summary>How far the knob travels, in canvas units.</summary>
    [Stored] int _radius = 120;

    /// <summary>Degrees a frame by the knob's share of its way.</summary>
    [Stored] Curve _speedCurve = new();

    Vector2 _initAnchorPos, _direction;
    Vector3 _eulerAngles;
    float _distanceFactor;
    bool _isHeld;

    /// <summary>Raised when the stick is released.</summary>
    public Signal OnClick { get; } = new();

    public void OnDrag(PointerEvent e)
    {
        if (!IsInteractable) return;
        var way = e.Position / CanvasHelper.ScaleFactor - _initAnchorPos;
        if (way != default) Push(Vector2.Normalize(way), Math.Min(way.Length(), _radius) / _radius);
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        _isHeld = true;
    }

    public override void OnPointerUp(PointerEvent e)
    {
        base.OnPointerUp(e);
        Rest();
        if (!e.IsCancelled) OnClick.Invoke();
    }

    protected override void OnWake()
    {
        base.OnWake();
        _initAnchorPos = RectTransform.AnchoredPosition;
    }

    /// <summary>The gyroscope may have turned the view meanwhile.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        _eulerAngles = _targetTransform.LocalAngles;
        _base.IsActive = true;
    }

    protected override void OnFirstFrame() => KeyHint.Show(Object, "WASD");

    protected override void OnDisable()
    {
        base.OnDisable();
        Rest();
        _base.IsActive = false;
    }

    protected override void OnFrame()
    {
        if (!_isHeld) FollowKeys();
        if (_direction == default) return;
        float speed = ((PlayerPersistent.Current?.JoyStickSpeed ?? 0) + 1) * _speedCurve.At(_distanceFactor);
        _eulerAngles.X = (_eulerAngles.X - speed * _direction.Y) % 360;
        _eulerAngles.Y = (speed * _direction.X + _eulerAngles.Y) % 360;
        _targetTransform.LocalAngles = _eulerAngles;
    }

    void FollowKeys()
    {
        var direction = World.Input.KeyDirection;
        if (direction != default && KeyFocus.Reaches(this)) Push(direction, 1);
        else if (_direction != default) Rest();
    }

    void Push(Vector2 direction, float distanceFactor)
    {
        (_direction, _distanceFactor) = (direction, distanceFactor);
        RectTransform.AnchoredPosition = _initAnchorPos + direction * (distanceFactor * _radius);
    }

    void Rest()
    {
        (_direction, _isHeld) = (default, false);
        RectTransform.AnchoredPosition = _initAnchorPos;
    }
}
