using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public sealed partial class BoxCollider2D : Collider2D
{
    [Stored] public Vector2 Size { get; set => Change(ref field, value); } = Vector2.One;

    /// <summary>Rounds the corners and makes the box larger by that much on every side.</summary>
    [Stored] public float EdgeRadius { get; set => Change(ref field, value); }

    /// <summary>Keeps <see cref="Size"/> at the size of the sliced or tiled sprite on its object.</summary>
    [Stored] public bool AutoTiling { get; set; }

    internal override void Sync()
    {
        if (AutoTiling && Get<SpriteRenderer>() is { DrawMode: not SpriteDrawMode.Simple } renderer) Size = renderer.Size;
        base.Sync();
    }

    protected override void AddShapes(ShapeList2D shapes) => shapes.AddBox(default, Size, EdgeRadius);
}

public sealed partial class CircleCollider2D : Collider2D
{
    [Stored] public float Radius { get; set => Change(ref field, value); } = 0.5f;

    protected override void AddShapes(ShapeList2D shapes) => shapes.AddCircle(default, Radius);
}

/// <summary>The area inside closed paths, which may be concave; a path inside another one is a hole.</summary>
public sealed partial class PolygonCollider2D : Collider2D, IContentValidator
{
    Vector2 _stretch = Vector2.One;

    /// <summary>The corners of each path. Assign a new array to change them.</summary>
    [Stored] public Vector2[][] Points { get; set => Change(ref field, value ?? []); } = [];

    /// <summary>Stretches the paths, which outline the sprite on its object, along with that sprite when it is sliced or tiled.</summary>
    [Stored] public bool AutoTiling { get; set; }

    public IEnumerable<string> Validate()
    {
        if (Points.Any(path => path is not { Length: >= 3 }))
            yield return "a path needs three corners; corners are separated by \"|\" and paths by \";\"";
    }

    internal override void Sync()
    {
        var stretch = Vector2.One;
        if (AutoTiling && Get<SpriteRenderer>() is { DrawMode: not SpriteDrawMode.Simple, Sprite: { } sprite } renderer)
            stretch = renderer.Size / sprite.WorldSize;
        Change(ref _stretch, stretch);
        base.Sync();
    }

    protected override void AddShapes(ShapeList2D shapes)
    {
        shapes.Matrix = Matrix3x2.CreateScale(_stretch) * shapes.Matrix;
        if (Points is [var only]) shapes.AddPolygon(only);
        else shapes.AddArea(Points);
    }
}
