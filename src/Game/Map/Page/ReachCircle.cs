namespace Kelvarin.Game;

/// <summary>The circle around the player in which monsters can be fought.</summary>
public sealed partial class ReachCircle : Graphic
{
    const int Steps = 72;

    /// <summary>Seconds in which a wave runs out, and the circle's radii that it covers.</summary>
    const float WaveTime = 0.9f, WaveReach = 5;

    /// <summary>Distances from the radius and opacities: a soft light inside, the line, and its glow.</summary>
    static readonly (float Distance, float Alpha)[] Edge = [(-3.5f, 0.34f), (-2.5f, 1), (2.5f, 1), (3.5f, 0.3f), (14, 0)];

    [Stored] Color _lineColor;

    float _radius, _wave = WaveTime;

    /// <summary>Sends a ring from the player over the whole view, which finds the monsters.</summary>
    internal void SendWave() => _wave = 0;

    /// <param name="radius">In logical units.</param>
    internal void Resize(float radius, float seconds)
    {
        _radius = radius;
        _wave = Math.Min(_wave + seconds, WaveTime);
    }

    protected override void Draw(DrawQueue queue, in Matrix4x4 world, Color color)
    {
        if (_radius <= 0) return;
        var center = new Vector2(world.M41, world.M42);
        Ring(queue, center, 0, 0.06f, _radius * 0.7f, 0.1f, color);
        Ring(queue, center, _radius * 0.7f, 0.1f, _radius - 3.5f, 0.34f, color);
        for (int i = 1; i < Edge.Length; i++)
            Ring(queue, center, _radius + Edge[i - 1].Distance, Edge[i - 1].Alpha, _radius + Edge[i].Distance, Edge[i].Alpha, _lineColor);
        if (_wave >= WaveTime) return;
        float share = _wave / WaveTime, front = _radius * WaveReach * share * (2 - share);
        Ring(queue, center, front * 0.75f, 0, front, 0.5f * (1 - share), _lineColor);
    }

    static void Ring(DrawQueue queue, Vector2 center, float inner, float innerAlpha, float outer, float outerAlpha, Color color)
    {
        uint inside = color.WithAlpha(innerAlpha).Rgba, outside = color.WithAlpha(outerAlpha).Rgba;
        var quads = queue.Quads(null, null, Steps);
        var from = Vector2.UnitX;
        for (int i = 0; i < Steps; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * (i + 1) / Steps);
            var to = new Vector2(cos, sin);
            Set(ref quads[i * 4], center + from * inner, inside);
            Set(ref quads[i * 4 + 1], center + from * outer, outside);
            Set(ref quads[i * 4 + 2], center + to * outer, outside);
            Set(ref quads[i * 4 + 3], center + to * inner, inside);
            from = to;
        }
    }

    static void Set(ref Vertex vertex, Vector2 point, uint color) => (vertex.Position, vertex.Color) = (new(point, 0), color);
}
