namespace Kelvarin.Engine;

/// <summary>Raises <see cref="Graphic.CullStateChanged"/>. Only graphics whose signal was asked for are checked.</summary>
sealed class CullWatcher : WorldPart
{
    readonly List<(Graphic Graphic, bool WasCulled)> _watched = [];

    protected internal override PartOrder Order => PartOrder.Canvases;

    public Signal<bool> Watch(Graphic graphic)
    {
        _watched.Add((graphic, false));
        return new();
    }

    protected internal override void OnBeforeDraw()
    {
        _watched.RemoveAll(static entry => entry.Graphic.IsDestroyed);
        for (int i = 0; i < _watched.Count; i++)
        {
            var (graphic, wasCulled) = _watched[i];
            if (!graphic.IsRunning || graphic.IsCulled == wasCulled) continue;
            _watched[i] = (graphic, !wasCulled);
            graphic.CullStateChanged.Invoke(!wasCulled);
        }
    }
}
