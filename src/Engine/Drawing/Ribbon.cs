using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A point on a ribbon's centre line. <paramref name="U"/> runs along the picture, from 0 at its left edge to 1.</summary>
public readonly record struct RibbonPoint(Vector3 Position, float Width, Color Color, float U);

/// <param name="Facing">The normal of the ribbon; null turns it to the viewer.</param>
/// <param name="CornerVertices">Extra vertices that round each bend.</param>
/// <param name="CapVertices">Extra vertices that round each end.</param>
public readonly record struct RibbonStyle(Vector3? Facing = null, int CornerVertices = 0, int CapVertices = 0);

/// <summary>Draws a strip of quads along a line: trails, beams, outlines.</summary>
public ref struct Ribbon
{
    const int MaxExtraVertices = 32;

    readonly DrawQueue _queue;
    readonly Texture? _texture;
    readonly Material? _material;
    readonly Rect _uv;
    Vertex _left, _right;
    bool _hasBegun;

    Ribbon(DrawQueue queue, Texture? texture, Rect uv, Material? material)
    {
        _queue = queue;
        (_texture, _uv, _material) = (texture, uv, material);
    }

    /// <summary>Without a sprite it shows the material's picture, which can repeat, or plain colour.</summary>
    public static void Draw(DrawQueue queue, ReadOnlySpan<RibbonPoint> points, Sprite? sprite,
        Material? material, RibbonStyle style = default)
    {
        if (points.Length < 2 || sprite is { IsDestroyed: true }) return;
        var texture = sprite?.Texture ?? material?.GetTexture(Material.Picture);
        var ribbon = new Ribbon(queue, texture, sprite?.Uv ?? new Rect(0, 0, 1, 1), material);
        var eye = queue.View.Eye;
        int caps = Math.Clamp(style.CapVertices, 0, MaxExtraVertices), corners = Math.Clamp(style.CornerVertices, 0, MaxExtraVertices);
        var incoming = Vector3.Zero;
        for (int i = 0; i < points.Length; i++)
        {
            ref readonly var point = ref points[i];
            bool isLast = i == points.Length - 1;
            var outgoing = isLast ? incoming : Unit(points[i + 1].Position - point.Position, incoming);
            if (outgoing == Vector3.Zero) continue;
            var facing = style.Facing ?? eye.ToViewer(point.Position);
            var after = Unit(Vector3.Cross(outgoing, facing), default);
            if (!ribbon._hasBegun)
            {
                for (int step = caps; step >= 0; step--) ribbon.AddCap(point, after, -outgoing, step, caps);
            }
            else if (isLast)
            {
                for (int step = 0; step <= caps; step++) ribbon.AddCap(point, after, outgoing, step, caps);
            }
            else ribbon.AddBend(point, Unit(Vector3.Cross(incoming, facing), after), after, outgoing, corners);
            incoming = outgoing;
        }
    }

    /// <summary>A cross-section of the half circle at an end; step 0 is the one through the point itself.</summary>
    void AddCap(in RibbonPoint point, Vector3 side, Vector3 outward, int step, int steps)
    {
        var (ahead, across) = MathF.SinCos(step / (steps + 0.5f) * MathF.PI / 2);
        var center = point.Position + outward * ahead * point.Width / 2;
        var reach = side * across * point.Width / 2;
        Add(point, center + reach, center - reach);
    }

    /// <summary>The inner edge keeps to one vertex, so that a translucent ribbon doesn't overlap itself.</summary>
    void AddBend(in RibbonPoint point, Vector3 before, Vector3 after, Vector3 outgoing, int corners)
    {
        float radius = point.Width / 2;
        var middle = Unit(before + after, after);
        var miter = middle * radius / Math.Max(Vector3.Dot(middle, after), 0.7f);
        if (corners == 0)
        {
            Add(point, point.Position + miter, point.Position - miter);
            return;
        }
        bool turnsLeft = Vector3.Dot(outgoing, before) > 0;
        for (int step = 0; step <= corners; step++)
        {
            var outer = Unit(Vector3.Lerp(before, after, (float)step / corners), middle) * radius;
            Add(point, point.Position + (turnsLeft ? miter : outer), point.Position - (turnsLeft ? outer : miter));
        }
    }

    void Add(in RibbonPoint point, Vector3 left, Vector3 right)
    {
        float u = _uv.X + point.U * _uv.Width;
        uint color = point.Color.Rgba;
        if (_hasBegun)
        {
            var quad = _queue.Quads(_texture, _material, 1);
            (quad[0].Position, quad[0].Uv, quad[0].Color) = (_right.Position, _right.Uv, _right.Color);
            (quad[1].Position, quad[1].Uv, quad[1].Color) = (_left.Position, _left.Uv, _left.Color);
            (quad[2].Position, quad[2].Uv, quad[2].Color) = (left, new(u, _uv.Y), color);
            (quad[3].Position, quad[3].Uv, quad[3].Color) = (right, new(u, _uv.YMax), color);
        }
        _left = new Vertex { Position = left, Uv = new(u, _uv.Y), Color = color };
        _right = new Vertex { Position = right, Uv = new(u, _uv.YMax), Color = color };
        _hasBegun = true;
    }

    static Vector3 Unit(Vector3 direction, Vector3 fallback) =>
        direction.LengthSquared() > 1e-12f ? Vector3.Normalize(direction) : fallback;
}
