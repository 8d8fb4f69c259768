using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A sprite, or one cell of it, laid over a particle of size 1.</summary>
readonly struct ParticleFrame
{
    /// <summary>What there is to draw, around the particle's middle: less where clear edges were trimmed, more with a glow.</summary>
    readonly Rect _area = new(-0.5f, -0.5f, 1, 1);
    readonly Rect _uv;

    /// <param name="sprite">Null is a plain square.</param>
    /// <param name="part">The cell, from 0,0 (lower left) to 1,1 of the sprite's natural size.</param>
    public ParticleFrame(Sprite? sprite, Rect part)
    {
        IsDrawable = sprite is not ({ IsDestroyed: true } or { Texture.IsDestroyed: true });
        if (sprite is null) return;

        var natural = sprite.NaturalSize;
        var stored = new Rect(-sprite.Outset.X, -sprite.Outset.Y, sprite.Size.X, sprite.Size.Y);
        var cell = new Rect(part.X * natural.X, part.Y * natural.Y, part.Width * natural.X, part.Height * natural.Y);
        var shown = part.Size == Vector2.One ? stored : stored.Intersect(cell);
        var corner = (shown.Min - cell.Center) / cell.Size;
        _area = new(corner.X, corner.Y, shown.Width / cell.Width, shown.Height / cell.Height);

        var uv = sprite.Uv;
        var perUnit = uv.Size / stored.Size;
        var upperLeft = uv.Min + new Vector2(shown.X - stored.X, stored.YMax - shown.YMax) * perUnit;
        _uv = new(upperLeft.X, upperLeft.Y, shown.Width * perUnit.X, shown.Height * perUnit.Y);
        (Texture, Aspect) = (sprite.Texture, cell.Height / cell.Width);
        IsDrawable &= shown is { Width: > 0, Height: > 0 };
    }

    public Texture? Texture { get; }
    public bool IsDrawable { get; }

    /// <summary>Height for a width of 1.</summary>
    public float Aspect { get; } = 1;

    public void Fill(Span<Vertex> quad, Vector3 center, Vector3 right, Vector3 up, uint color)
    {
        var (left, far) = (center + right * _area.X, center + right * _area.XMax);
        var (bottom, top) = (up * _area.Y, up * _area.YMax);
        (quad[0].Position, quad[0].Uv, quad[0].Color) = (left + bottom, new(_uv.X, _uv.YMax), color);
        (quad[1].Position, quad[1].Uv, quad[1].Color) = (left + top, new(_uv.X, _uv.Y), color);
        (quad[2].Position, quad[2].Uv, quad[2].Color) = (far + top, new(_uv.XMax, _uv.Y), color);
        (quad[3].Position, quad[3].Uv, quad[3].Color) = (far + bottom, new(_uv.XMax, _uv.YMax), color);
    }
}
