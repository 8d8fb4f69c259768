using System.Numerics;

namespace Kelvarin.Engine;

public enum FillMethod { Horizontal, Vertical, Radial90, Radial180, Radial360 }

/// <summary>
/// Which share of a picture is shown. <see cref="Origin"/> is where it begins: 0 left or 1 right; 0 bottom or 1 top; for the radial
/// ones the side (the corner for a quarter), counted clockwise from the bottom (lower left).
/// </summary>
public readonly record struct Fill(FillMethod Method, int Origin, float Amount, bool Clockwise = true)
{
    /// <summary>
    /// The outline of the shown part of a unit square, centre first, then along the border. The square's quarters around the centre
    /// count as equal angles, so that a wide half circle fills evenly.
    /// </summary>
    internal int Outline(Span<Vector2> points)
    {
        int origin = Origin & 3;
        float amount = Math.Clamp(Amount, 0, 1);
        var side = origin switch { 0 => new Vector2(0.5f, 0), 1 => new(0, 0.5f), 2 => new(0.5f, 1), _ => new(1, 0.5f) };
        // Quarter turns, clockwise from the top.
        var (center, start, turns) = Method switch
        {
            FillMethod.Radial90 => (new Vector2(origin >> 1, origin is 1 or 2 ? 1 : 0), origin, 1),
            FillMethod.Radial180 => (side, origin + 3, 2),
            _ => (new Vector2(0.5f), origin + 2, 4),
        };
        float from = start, to = start + turns * amount;
        if (!Clockwise)
        {
            to = Method == FillMethod.Radial360 ? start : start + turns;
            from = to - turns * amount;
        }

        int count = 0;
        points[count++] = center;
        points[count++] = Border(center, from);
        for (float corner = MathF.Floor(from + 0.5f) + 0.5f; corner < to; corner++)
            points[count++] = Border(center, corner);
        points[count++] = Border(center, to);
        return count;
    }

    static Vector2 Border(Vector2 center, float turns)
    {
        var (sin, cos) = MathF.SinCos(turns * MathF.PI / 2);
        var direction = new Vector2(sin, cos) / Math.Max(Math.Abs(sin), Math.Abs(cos));
        var room = Vector2.Max(center, Vector2.One - center);
        return Vector2.Clamp(center + direction * room, Vector2.Zero, Vector2.One);
    }
}
