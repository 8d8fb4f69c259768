namespace Kelvarin.Game;

/// <summary>A debugging aid that shows the frame rate in the upper left corner, over everything else.</summary>
public sealed partial class ShowFPS : Component
{
    Label? _label;
    int _frames;
    float _elapsed;

    /// <summary>Creates the display. It survives scene changes.</summary>
    public static ShowFPS Begin()
    {
        var owner = new SceneObject("fps") { IsTransient = true };
        owner.World.Scenes.MakePersistent(owner);
        return owner.Add<ShowFPS>();
    }

    protected override void OnWake()
    {
        Object.Require<Canvas>().SortingOrder = short.MaxValue;
        var background = new SceneObject("background", Object).Add<Image>();
        var area = background.RectTransform;
        area.AnchorMin = area.AnchorMax = area.Pivot = new(0, 1);
        (area.SizeDelta, area.AnchoredPosition) = (new(280, 84), default);
        _label = new SceneObject("rate", background.Object).Add<Label>();
        _label.RectTransform.SizeDelta = new(260, 80);
        (_label.FontSize, _label.Color) = (55, new Color(1, 0, 0));
        background.RaycastTarget = _label.RaycastTarget = false;
        Show(0);
    }

    protected override void OnFrame()
    {
        _frames++;
        _elapsed += World.Clock.UnscaledDelta;
        if (_elapsed < 1) return;
        Show(_frames);
        (_frames, _elapsed) = (0, _elapsed % 1);
    }

    void Show(int rate) => _label.Live()?.Text = $"FPS : {rate}";
}
