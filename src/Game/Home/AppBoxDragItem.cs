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
    }

    public void Clear() => AppId = 0;

    public async void UpdatePositionAsync(PointerEvent e)
    {
        var at = e.Position;
        if (_mainRTrans.TryGetWorld(at, out var point)) Transform.Position = point;
        if (at.X <= _dragSwitchRange) HomePage.Instance?.DragToPrevPage();
        else if (at.X >= Screen.Width - _dragSwitchRange && HomePage.Instance is { } home) await home.DragToNextPageAsync(forceNew: true);
    }
}
