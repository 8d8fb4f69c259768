namespace Kelvarin.Game;

/// <summary>The on-screen stick and its action key. Users set the callbacks and must clear them when done.</summary>
public partial class JoyStick : Component
{
    /// <summary>The alpha of the stick and the key while they aren't touched.</summary>
    public const float InactiveAlpha = 0.3f;

    static readonly WorldLocal<JoyStick?> _instance = new();

    [Stored] public StickKey Key;

    /// <summary>The knob's maximum travel, in hundreds of canvas units.</summary>
    [Stored] public float Radius = 1;

    /// <summary>The only pointer there is holds the stick, so none is left for the key.</summary>
    public bool IsHeldByMouse { get; internal set; }

    public static JoyStick? Instance => _instance.Value.Live();

    /// <summary>Called every frame while the stick is held, with a unit direction and a strength from 0 to 1.</summary>
    public static Action<Vector2, float>? OnStickMove { get => _onStickMove.Value; set => _onStickMove.Value = value; }
    static readonly WorldLocal<Action<Vector2, float>?> _onStickMove = new();
    public static Action? OnStickMoveEnd { get => _onStickMoveEnd.Value; set => _onStickMoveEnd.Value = value; }
    static readonly WorldLocal<Action?> _onStickMoveEnd = new();
    public static Action? OnJoyKeyClick { get => _onJoyKeyClick.Value; set => _onJoyKeyClick.Value = value; }
    static readonly WorldLocal<Action?> _onJoyKeyClick = new();

    protected override void OnWake()
    {
        _instance.Value = this;
        if (Key.Get<KeyBinding>() is null) Key.Object.Add(new KeyBinding { Key = Engine.Key.Space, AlternateKey = Engine.Key.J });
        Key.Get<Button>()!.Clicked.Add(static () => OnJoyKeyClick?.Invoke());
    }

    public void StickMove(Vector2 direction, float distance) => OnStickMove?.Invoke(direction, distance / Radius);
    public void StickMoveEnd() => OnStickMoveEnd?.Invoke();
}

/// <summary>The action key. It is opaque while it is usable or touched.</summary>
public partial class StickKey : Component, IPointerDown, IPointerUp
{
    CanvasGroup _group = null!;
    bool _keyInTouch, _keyActive;

    protected override void OnWake()
    {
        _group = Object.Require<CanvasGroup>();
        Refresh();
    }

    public void OnPointerDown(PointerEvent e)
    {
        _keyInTouch = true;
        Refresh();
    }

    public void OnPointerUp(PointerEvent e)
    {
        _keyInTouch = false;
        Refresh();
    }

    public void ActiveStateChanged(bool isActive)
    {
        _keyActive = isActive;
        Refresh();
    }

    void Refresh() => _group.Alpha = _keyActive || _keyInTouch ? 1 : JoyStick.InactiveAlpha;
}
