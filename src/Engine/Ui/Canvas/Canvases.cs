using System.Numerics;
using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>All canvases of the world, painted from the lowest to the topmost.</summary>
public sealed class Canvases : WorldPart
{
    /// <summary>Cards and pages that turn stand out of the screen's plane by at most this much.</summary>
    const float Depth = 10000;

    static readonly Matrix4x4 ScreenProjection =
        Matrix4x4.CreateOrthographicOffCenter(0, Screen.Width, 0, Screen.Height, -Depth, Depth);

    readonly List<Canvas> _canvases = [];
    readonly List<Canvas> _layers = [];

    protected internal override int DrawOrder => 100;

    internal void Add(Canvas canvas) => _canvases.Add(canvas);
    internal void Remove(Canvas canvas) => _canvases.Remove(canvas);

    /// <summary>Those that are painted by themselves, topmost last.</summary>
    internal ReadOnlySpan<Canvas> Layers()
    {
        _layers.Clear();
        foreach (var canvas in _canvases)
        {
            if (!canvas.IsLayer) continue;
            int place = _layers.Count;
            while (place > 0 && _layers[place - 1].SortingOrder > canvas.SortingOrder) place--;
            _layers.Insert(place, canvas);
        }
        return CollectionsMarshal.AsSpan(_layers);
    }

    protected internal override void OnDraw(DrawQueue queue)
    {
        var painter = new CanvasPainter(queue);
        bool begun = false;
        foreach (var canvas in Layers())
        {
            if (canvas.RenderMode != CanvasMode.Overlay) continue;
            if (!begun) queue.Begin(new View { Projection = ScreenProjection, Viewport = new Rect(0, 0, 1, 1) });
            begun = true;
            painter.Paint(canvas);
        }
    }
}
