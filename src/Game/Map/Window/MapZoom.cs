namespace Kelvarin.Game;

/// <summary>The slider for the map's zoom, which this machine remembers.</summary>
public sealed partial class MapZoom : Component
{
    [Stored] Slider _slider;
    [Stored] MapManager _manager;
    [Stored] Button _plus, _minus;

    protected override void OnCreate()
    {
        _plus.Clicked.Add(() => Step(1));
        _minus.Clicked.Add(() => Step(-1));
    }

    protected override void OnWake()
    {
        if (Player.Instance is not { } player) return;
        _slider.SetWithoutNotify(player.Persistent.MapZoomLevel);
        _slider.ValueChanged.Add(ReqModifyZoomLevel);
    }

    /// <summary>Moves the slider by so many levels.</summary>
    public void Step(float levels) => _slider.Value = MathF.Round(_slider.Value + levels);

    void ReqModifyZoomLevel(float level)
    {
        int zoom = (int)level;
        if (zoom == Player.Current.Persistent.MapZoomLevel) return;
        Player.Current.Persistent.MapZoomLevel = zoom;
        _manager.Bridge.ReqSetZoom(zoom);
    }
}
