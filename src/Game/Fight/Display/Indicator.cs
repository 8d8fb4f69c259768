namespace Kelvarin.Game.Fight;

/// <summary>An arrow that points to the monster while it is off the screen. It also checks whether the player aims at it.</summary>
public sealed partial class Indicator : Component
{
    Transform _target = null!;

    /// <summary>The dragon's place in the view.</summary>
    Vector2 _playerXyPos;
    float _rangeRadius;
    FightSnipe _snipe = null!;
    int _frame;
    Camera? _mainCamera;
    RectTransform _rectTransform = null!;
    Image _image = null!;

    public void Refresh(RectTransform range, Vector3 dragonPosition, Transform target, FightSnipe snipe, Camera camera)
    {
        (_target, _snipe, _mainCamera, _frame) = (target, snipe, camera, 0);
        _rangeRadius = range.Width / 2;
        _playerXyPos = camera.ToViewport(dragonPosition).AsVector2();
    }

    protected override void OnWake()
    {
        (_rectTransform, _image) = (Object.Rect!, Get<Image>()!);
        _image.Color = Color.White.WithAlpha(0);
    }

    protected override void OnLateFrame()
    {
        if (_mainCamera is null || _target.Live() is null) return;
        if (Loader.Fight.State == FightState.End)
        {
            _image.Color = Color.White.WithAlpha(0);
            _snipe.StopAnimation();
            return;
        }
        var point = _mainCamera.ToViewport(_target.Position);
        if (point is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 })
        {
            _image.Color = Color.White.WithAlpha(0);
            if (++_frame % Loader.Fight.FightCfg.SnipCheckFrame == 0) CheckAim();
            return;
        }
        _image.Color = Color.White;
        _frame = 0;
        _snipe.StopAnimation();
        Place(point);
    }

    void Place(Vector3 point)
    {
        var seen = point.Z < 0 ? -point.AsVector2() : point.AsVector2();
        var direction = Vector2.Normalize(seen - _playerXyPos);
        _rectTransform.AnchoredPosition = Loader.CrosshairPos + direction * _rangeRadius;
        _rectTransform.Right = new(direction, 0);
    }

    void CheckAim()
    {
        var camera = _mainCamera!.Transform;
        float angle = Angles.Between(camera.Forward, _target.Position - camera.Position);
        if (angle <= Loader.Fight.FightCfg.SnipCheckAngle) _snipe.PlayAnimation();
        else _snipe.StopAnimation();
    }
}
