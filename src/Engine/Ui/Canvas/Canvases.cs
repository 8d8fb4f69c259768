using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>All canvases of a world, painted from bottom to top.</summary>
public sealed class Canvases : WorldPart
{
    readonly List<Canvas> _canvases = [];
    readonly List<Canvas> _layers = [];

    protected internal override PartOrder Order => PartOrder.Canvases;
    protected internal override int DrawOrder => 100;

    internal void Add(Canvas canvas) => _canvases.Add(canvas);
    internal void Remove(Canvas canvas) => _canvases.Remove(canvas);

    /// <summary>Returns the separately painted canvases, topmost last.</summary>
    internal ReadOnlySpan<Canvas> Layers()
    {
        _layers.Clear();
        foreach (var canvas in _canvases)
        {
            if (!canvas.IsLayer) continue;
            int place = _layers.Count;
            while (place > 0 && IsAbove(_layers[place - 1], canvas)) place--;
            _layers.Insert(place, canvas);
        }
        return CollectionsMarshal.AsSpan(_layers);
    }

    /// <summary>Compares draw order. Overlay canvases are above everything that cameras draw.</summary>
    static bool IsAbove(Canvas one, Canvas other) =>
        one.IsOverlay != other.IsOverlay ? one.IsOverlay : one.SortingOrder > other.SortingOrder;

    /// <summary>Moves canvases to their cameras, after those have finished moving.</summary>
    protected internal override void OnBeforeDraw()
    {
        for (int i = 0; i < _canvases.Count; i++)
        {
            _canvases[i].FollowCamera();
            _canvases[i].ShowToCameras();
        }
    }

    protected internal override void OnDraw(DrawQueue queue)
    {
        var painter = new CanvasPainter(queue);
        bool begun = false;
        foreach (var canvas in Layers())
        {
            if (!canvas.IsOverlay) continue;
            if (!begun) queue.Begin(View.OfScreen);
            begun = true;
            painter.Paint(canvas);
        }
    }
}
