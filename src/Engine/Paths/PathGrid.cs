using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Square nodes in the world's XY plane, each walkable or blocked. A node connects to its eight neighbours, but never across the corner
/// of a blocked one. Everything outside the grid counts as blocked.
/// </summary>
public sealed class PathGrid
{
    /// <summary>The most nodes along one side.</summary>
    public const int MaxSize = 1024;

    /// <summary>The steps to the neighbours: four straight ones, then the diagonal between each and the next.</summary>
    internal static ReadOnlySpan<int> StepX => [1, 0, -1, 0, 1, -1, -1, 1];
    internal static ReadOnlySpan<int> StepY => [0, 1, 0, -1, 1, 1, -1, -1];

    bool[] _isWalkable = [];
    byte[] _connections = [];
    int[] _areas = [], _floodStack = [];
    bool _areLinksStale;

    public int Width { get; private set; }
    public int Depth { get; private set; }
    public float NodeSize { get; private set; } = 1;

    /// <summary>The world position of the grid's lower left corner.</summary>
    public Vector2 Corner { get; private set; }

    /// <summary>Rises with every change, so that followers know when their paths are out of date.</summary>
    public int Version { get; private set; }

    /// <summary>For each node, row by row from the bottom: one bit for each step that can be taken from it.</summary>
    internal ReadOnlySpan<byte> Connections
    {
        get
        {
            UpdateLinks();
            return _connections;
        }
    }

    /// <summary>Lays the grid out anew, with all nodes walkable. A size that isn't positive gives a grid without nodes.</summary>
    public void Resize(int width, int depth, float nodeSize, Vector2 center)
    {
        bool isValid = nodeSize > 0 && float.IsFinite(nodeSize + center.X + center.Y);
        (Width, Depth) = isValid ? (Math.Clamp(width, 0, MaxSize), Math.Clamp(depth, 0, MaxSize)) : (0, 0);
        NodeSize = isValid ? nodeSize : 1;
        Corner = isValid ? center - new Vector2(Width, Depth) * NodeSize / 2 : default;
        int count = Width * Depth;
        if (count > _isWalkable.Length)
            (_isWalkable, _connections, _areas, _floodStack) = (new bool[count], new byte[count], new int[count], new int[count]);
        Array.Fill(_isWalkable, true);
        _areLinksStale = true;
        Version++;
    }

    public bool IsWalkable(int x, int y) => (uint)x < (uint)Width && (uint)y < (uint)Depth && _isWalkable[y * Width + x];

    public bool IsWalkable(Vector2 point) => NodeAt(point) is var (x, y) && IsWalkable(x, y);

    /// <summary>Nodes outside the grid are ignored.</summary>
    public void SetWalkable(int x, int y, bool isWalkable)
    {
        if ((uint)x >= (uint)Width || (uint)y >= (uint)Depth || IsWalkable(x, y) == isWalkable) return;
        _isWalkable[y * Width + x] = isWalkable;
        _areLinksStale = true;
        Version++;
    }

    /// <summary>The node under a point. For a point outside the grid, or one that is no number, it lies one node outside.</summary>
    public Vector2i NodeAt(Vector2 point)
    {
        var local = (point - Corner) / NodeSize;
        return new(Index(local.X, Width), Index(local.Y, Depth));
    }

    public Vector2 CenterOf(Vector2i node) => Corner + new Vector2(node.X + 0.5f, node.Y + 0.5f) * NodeSize;

    /// <summary>Nodes that can reach each other have the same area, counted from 1. A blocked node has 0.</summary>
    public int AreaOf(Vector2i node)
    {
        UpdateLinks();
        return IsWalkable(node.X, node.Y) ? _areas[node.Y * Width + node.X] : 0;
    }

    /// <summary>The point of a node that is nearest to <paramref name="point"/> and keeps a margin from the node's edges.</summary>
    public Vector2 ClampToNode(Vector2 point, Vector2i node, float margin)
    {
        var extents = new Vector2(Math.Max(NodeSize * 0.499f - margin, 0));
        var center = CenterOf(node);
        return Vector2.Clamp(point, center - extents, center + extents);
    }

    /// <summary>The walkable node nearest to a point, within a distance; with an <paramref name="area"/>, one of that area.</summary>
    public Vector2i? FindNearest(Vector2 point, float maxDistance, int area = 0)
    {
        if (Width * Depth == 0 || !float.IsFinite(point.X + point.Y)) return null;
        var under = NodeAt(point);
        var (middleX, middleY) = (Math.Clamp(under.X, 0, Width - 1), Math.Clamp(under.Y, 0, Depth - 1));
        Vector2i? nearest = null;
        float least = maxDistance;
        for (int ring = 0; ring < Math.Max(Width, Depth) && (ring - 1) * NodeSize <= least; ring++)
        {
            for (int y = Math.Max(middleY - ring, 0); y <= Math.Min(middleY + ring, Depth - 1); y++)
            {
                int step = Math.Abs(y - middleY) == ring ? 1 : 2 * ring;
                for (int x = middleX - ring; x <= middleX + ring; x += step)
                {
                    if (!IsWalkable(x, y) || (area != 0 && AreaOf(new(x, y)) != area)) continue;
                    if (under == new Vector2i(x, y)) return under;
                    float distance = Vector2.Distance(point, ClampToNode(point, new(x, y), 0));
                    if (distance <= least) (nearest, least) = (new(x, y), distance);
                }
            }
        }
        return nearest;
    }

    /// <summary>
    /// Whether a body can move straight from one point to another and touch no blocked node. It counts as a square of half-width
    /// <paramref name="radius"/>, but never wider than a node.
    /// </summary>
    public bool IsClear(Vector2 from, Vector2 to, float radius)
    {
        var (a, b) = ((from - Corner) / NodeSize, (to - Corner) / NodeSize);
        if (a.X > b.X) (a, b) = (b, a);
        // Never quite zero, or a line could slip between two blocked nodes that share a corner.
        float margin = Math.Clamp(radius / NodeSize, 0.0005f, 0.49f);
        bool isUpright = b.X - a.X < 1e-5f;
        float slope = isUpright ? 0 : (b.Y - a.Y) / (b.X - a.X);
        int lastColumn = Index(b.X + margin, Width);
        for (int x = Index(a.X - margin, Width); x <= lastColumn; x++)
        {
            float enters = a.Y + (Math.Max(x - margin, a.X) - a.X) * slope;
            float leaves = isUpright ? b.Y : a.Y + (Math.Min(x + 1 + margin, b.X) - a.X) * slope;
            int lastRow = Index(Math.Max(enters, leaves) + margin, Depth);
            for (int y = Index(Math.Min(enters, leaves) - margin, Depth); y <= lastRow; y++)
                if (!IsWalkable(x, y)) return false;
        }
        return true;
    }

    static int Index(float coordinate, int count) => coordinate >= 0 ? (int)Math.Min(coordinate, count) : -1;

    void UpdateLinks()
    {
        if (!_areLinksStale) return;
        _areLinksStale = false;
        for (int y = 0; y < Depth; y++)
            for (int x = 0; x < Width; x++)
                _connections[y * Width + x] = IsWalkable(x, y) ? ConnectionsOf(x, y) : (byte)0;

        Array.Clear(_areas);
        int area = 0;
        for (int node = 0; node < Width * Depth; node++)
            if (_isWalkable[node] && _areas[node] == 0) Flood(node, ++area);
    }

    byte ConnectionsOf(int x, int y)
    {
        int bits = 0;
        for (int step = 0; step < 8; step++)
        {
            var (toX, toY) = (x + StepX[step], y + StepY[step]);
            if (IsWalkable(toX, toY) && IsWalkable(toX, y) && IsWalkable(x, toY)) bits |= 1 << step;
        }
        return (byte)bits;
    }

    void Flood(int start, int area)
    {
        int count = 0;
        _floodStack[count++] = start;
        _areas[start] = area;
        while (count > 0)
        {
            int node = _floodStack[--count];
            for (int step = 0; step < 4; step++)
            {
                int next = node + StepY[step] * Width + StepX[step];
                if ((_connections[node] >> step & 1) == 0 || _areas[next] != 0) continue;
                _areas[next] = area;
                _floodStack[count++] = next;
            }
        }
    }
}
