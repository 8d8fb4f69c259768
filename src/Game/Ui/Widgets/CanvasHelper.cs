namespace Kelvarin.Game;

/// <summary>
/// The scene's canvas and its display area, which holds the app windows (first child), the fixed layer (second child) and then the popups.
/// The strip above the area covers the device's unsafe region, which is empty on the game's logical screen.
/// </summary>
public partial class CanvasHelper : Component
{
    /// <summary>The first children of the display area.</summary>
    public enum LayerOrder { Windows, Fixedbg }

    static readonly WorldLocal<List<SceneObject>> _waiting = new(() => []);
    static readonly WorldLocal<CanvasHelper?> _instance = new();

    [Stored] public Canvas Canvas;
    [Stored, Child<Transform>(1)] public RectTransform DisplayArea;
    [Stored] RectTransform _nonDisplayArea;

    /// <summary>Null while a scene is being built.</summary>
    public static CanvasHelper? Instanse => _instance.Value.Live();

    public static RectTransform RectTransform => Current.Canvas.RectTransform;
    public static SceneObject WindowsLayer => Current.DisplayArea.Object.Child((int)LayerOrder.Windows);
    public static SceneObject FixedLayer => Current.DisplayArea.Object.Child((int)LayerOrder.Fixedbg);
    public static float NonDisAreaHeight => Current._nonDisplayArea.Height;
    public static float ScaleFactor => Current.Canvas.ScaleFactor;

    /// <summary>The screen's width in canvas units.</summary>
    public static float ScreenWidth => Screen.Width / ScaleFactor;
    public static float ScreenHeight => Screen.Height / ScaleFactor;

    static CanvasHelper Current => Instanse ?? throw new InvalidOperationException("No canvas is there while a scene is being built");

    /// <summary>Tints the status bar in the open app's colour. In a scene without one, the layer is empty.</summary>
    public static void SetFixedLayerColor(Color color)
    {
        foreach (var part in FixedLayer.Children.Take(2).Prepend(FixedLayer))
            if (part.Get<Graphic>() is { } graphic) graphic.Color = color;
    }

    /// <summary>
    /// Creates a popup from its template, on top of the display area. While a scene is loading, it waits for the new canvas.
    /// </summary>
    public static T AddPopup<[FromTemplate] T>() where T : Component, IAssetRoot
    {
        var popup = Helper.getAssetRoot<T>();
        if (Instanse is { } canvas) popup.Object.SetParent(canvas.DisplayArea.Object);
        else _waiting.Value.Add(popup.Object);
        return popup;
    }

    /// <summary>Returns the existing popup of this type, or a new one if there is none or it is leaving with its scene.</summary>
    /// <param name="prepare">Initializes a new popup.</param>
    public static T Popup<[FromTemplate] T>(Action<T>? prepare = null) where T : Component, IAssetRoot
    {
        if (Existing<T>() is { } there
            && (_waiting.Value.Contains(there.Object) || there.Object.Parent == Instanse?.DisplayArea.Object)) return there;
        var popup = Last<T>.Popup.Value = AddPopup<T>();
        prepare?.Invoke(popup);
        return popup;
    }

    /// <summary>The popup of this type, shown or hidden; null if there is none.</summary>
    public static T? Existing<T>() where T : Component => Last<T>.Popup.Value.Live();

    static class Last<T> where T : Component
    {
        public static readonly WorldLocal<T?> Popup = new();
    }

    /// <summary>Creates the display area on a canvas that doesn't have one.</summary>
    public static CanvasHelper Build(SceneObject canvas)
    {
        RectTransform Add(string name, SceneObject parent) => new SceneObject(name, parent).Add<RectTransform>();
        var helper = new CanvasHelper { Canvas = canvas.Require<Canvas>() };
        (helper.DisplayArea, helper._nonDisplayArea) = (Add("display", canvas), Add("strip", canvas));
        foreach (var area in (RectTransform[])[helper.DisplayArea, helper._nonDisplayArea]) area.AnchorMin = area.AnchorMax = new(0.5f, 1);
        foreach (string layer in (string[])["windows", "fixed"])
        {
            var area = Add(layer, helper.DisplayArea.Object);
            (area.AnchorMin, area.AnchorMax, area.SizeDelta) = (default, Vector2.One, default);
        }
        canvas.Add(helper);
        return helper;
    }

    /// <summary>Called before a scene is unloaded.</summary>
    public static void Clear() => _instance.Value = null;

    protected override void OnWake()
    {
        _instance.Value = this;
        var size = Canvas.RectTransform.Size;
        // The whole logical screen is the safe area.
        _nonDisplayArea.Size = new(size.X, 0);
        DisplayArea.Size = size;
        _nonDisplayArea.AnchoredPosition = default;
        DisplayArea.AnchoredPosition = new(0, -size.Y / 2);

        foreach (var popup in _waiting.Value)
            if (!popup.IsDestroyed) popup.SetParent(DisplayArea.Object);
        _waiting.Value.Clear();
    }
}
