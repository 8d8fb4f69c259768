namespace Kelvarin.Engine;

/// <summary>Updates invalidated layouts once per frame, before drawing.</summary>
sealed class Layouts : WorldPart
{
    /// <summary>Groups nested through plain rectangles need one pass per level; more passes than this mean a cycle.</summary>
    const int MaxPasses = 20;

    readonly List<RectTransform> _resized = [];
    List<RectTransform> _changed = [], _current = [];
    bool _settling;

    public void Add(RectTransform changed)
    {
        if (changed.IsLayoutDirty) return;
        changed.IsLayoutDirty = true;
        _changed.Add(changed);
    }

    public void MarkResized(RectTransform resized) => _resized.Add(resized);

    protected internal override PartOrder Order => PartOrder.Layouts;

    protected internal override void OnBeforeDraw() => Flush();

    public void Flush()
    {
        if (_settling) return;
        _settling = true;
        for (int round = 0; round < MaxPasses; round++)
        {
            // Descendants follow a rectangle that was resized.
            for (int i = 0; i < _resized.Count; i++) _resized[i].ArrangeIfResized();
            _resized.Clear();
            if (_changed.Count == 0) break;
            (_changed, _current) = (_current, _changed);
            foreach (var rect in _current) rect.IsLayoutDirty = false;
            foreach (var rect in _current)
                if (!rect.IsDestroyed && rect.Object.IsActivated) rect.Refit();
            _current.Clear();
        }
        _settling = false;
    }
}
