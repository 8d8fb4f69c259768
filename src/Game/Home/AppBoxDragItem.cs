namespace Kelvarin.Game;

/// <summary>The icon under the finger while an app is dragged. Nothing of it catches the pointer.</summary>
public partial class AppBoxDragItem : AssetRootWidget
{
    static readonly WorldLocal<AppBoxDragItem?> _instance = new();

    Label _appName = null!;
    Image _image = null!;
    RectTransform _mainRTrans = null!;

    /// <summary>So close to an edge of the screen the pages turn.</summary>
    float _dragSwitchRange;

    /// <summary>Where the pointer is on the screen.</summary>
    Vector2 _pointer;

    public static AppBoxDragItem Instance => _instance.Value.Live() ?? Create();

    /// <summary>The app that is carried, else 0.</summary>
    public int AppId { get; private set; }

    static AppBoxDragItem Create()
    {
        _instance.Value = Helper.getAssetRoot<AppBoxDragItem>();
        _instance.Value.Object.SetParent(HomePage.Instance!.ParentCanvas.Object);
        return _instance.Value;
    }

    protected override void OnWake()
    {
        base.OnWake();
        _appName = Object.GetInChildren<Label>()!;
        _image = Get<Image>()!;
        _mainRTrans = Object.Parent!.Rect!;
        _dragSwitchRange = Object.Rect!.Width / 2;
    }

    public void Show(AppBox icon, string name, Sprite? sprite)
    {
        Show();
        Object.MoveToFront();
        (_appName.Text, _image.Sprite, AppId) = (name, sprite, icon.AppId);
        Transform.Position = icon.Transform.Position;
        _pointer = icon.Transform.Position.AsVector2();
    }

    public void Clear() => AppId = 0;

    public void UpdatePositionAsync(PointerEvent e)
    {
        _pointer = e.Position;
        if (_mainRTrans.TryGetWorld(_pointer, out var point)) Transform.Position = point;
    }

    /// <summary>Turns the pages for as long as the icon is at an edge. A mouse that is held still sends no drag events.</summary>
    protected override async void OnFrame()
    {
        if (AppId == 0 || HomePage.Instance is not { } home) return;
        if (_pointer.X <= _dragSwitchRange) home.DragToPrevPage();
        else if (_pointer.X >= Screen.Width - _dragSwitchRange) await home.DragToNextPageAsync(forceNew: true);
    }
}
