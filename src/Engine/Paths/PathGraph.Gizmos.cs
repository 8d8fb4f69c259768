using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The colours in which the preview shows a path graph.</summary>
public sealed partial class PathGraphColors
{
    [Stored] public Color UnwalkableNode = new(1, 0.42f, 0.36f, 0.9f);
    [Stored] public Color BoundsHandles = new(0.36f, 0.72f, 1, 0.9f);

    /// <summary>Walkable nodes by their area, so that a part that can't be reached stands out.</summary>
    [Stored] public Color[] AreaColors = [new(0.36f, 0.72f, 1), new(1, 0.7f, 0.33f), new(0.73f, 0.55f, 1)];
}

// What the preview shows of the graph.
partial class PathGraph : IDrawsGizmos
{
    /// <summary>Outlines the grid and marks its walkable nodes.</summary>
    [Stored] public bool ShowNavGraphs { get; set; } = true;

    /// <summary>Crosses out the blocked nodes.</summary>
    [Stored] public bool ShowUnwalkableNodes { get; set; } = true;

    /// <summary>The size of those crosses, in nodes.</summary>
    [Stored] public float UnwalkableNodeDebugSize { get; set; } = 0.3f;

    [Stored] public PathGraphColors ColorSettings { get; set; } = new();

    public void DrawGizmos(Gizmos gizmos)
    {
        if (!ShowNavGraphs) return;
        gizmos.Color = ColorSettings.BoundsHandles;
        gizmos.Rect(Square(Center, new Vector2(Width, Depth) * NodeSize));
        for (int y = 0; y < Grid.Depth; y++)
            for (int x = 0; x < Grid.Width; x++)
                DrawNode(gizmos, new(x, y));
    }

    void DrawNode(Gizmos gizmos, Vector2i node)
    {
        var center = Grid.CenterOf(node);
        var colors = ColorSettings.AreaColors;
        int area = Grid.AreaOf(node);
        if (area > 0 && colors.Length > 0)
        {
            gizmos.Color = colors[(area - 1) % colors.Length];
            gizmos.Rect(Square(center, new(Grid.NodeSize * 0.12f)));
        }
        else if (area == 0 && ShowUnwalkableNodes)
        {
            var cross = Square(center, new(Grid.NodeSize * UnwalkableNodeDebugSize));
            gizmos.Color = ColorSettings.UnwalkableNode;
            gizmos.Line(new(cross.X, cross.Y, 0), new Vector3(cross.XMax, cross.YMax, 0));
            gizmos.Line(new(cross.X, cross.YMax, 0), new Vector3(cross.XMax, cross.Y, 0));
        }
    }

    static Rect Square(Vector2 center, Vector2 size) => Rect.FromMinMax(center - size / 2, center + size / 2);
}
