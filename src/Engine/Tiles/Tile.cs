using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum TileCollider
{
    None,

    /// <summary>The rectangle of its sprite, without glow or shadow.</summary>
    Sprite,

    /// <summary>Its whole cell.</summary>
    Grid,
}

[Flags]
public enum TileFlags
{
    None = 0,

    /// <summary><see cref="Tilemap.SetColor"/> leaves its cells alone.</summary>
    LockColor = 1,

    /// <summary><see cref="Tilemap.SetTransform"/> leaves its cells alone.</summary>
    LockTransform = 2,
}

/// <summary>An entry of a tile map's legend. All cells with its letter share it.</summary>
public sealed partial class Tile
{
    /// <summary>The one character that stands for it in the rows.</summary>
    [Stored] public string Letter = "";

    /// <summary>Drawn at its world size, with its pivot on the map's tile anchor.</summary>
    [Stored] public Sprite? Sprite;

    /// <summary>Sprites that are played in turn in place of <see cref="Sprite"/>.</summary>
    [Stored] public Sprite[] Frames = [];

    [Stored] public Color Color = Color.White;

    [Stored] public Vector2 Offset;

    /// <summary>Degrees, counter-clockwise.</summary>
    [Stored] public float Rotation;

    /// <summary>"-1 1" mirrors it.</summary>
    [Stored] public Vector2 Scale = Vector2.One;

    /// <summary>A template that is copied into each of its cells.</summary>
    [Stored] public SceneObject? Object;

    [Stored] public TileFlags Flags;
    [Stored] public TileCollider ColliderType;

    /// <summary>Scale, rotation and offset of its sprite around the tile anchor.</summary>
    public Matrix3x2 Transform =>
        Matrix3x2.CreateScale(Scale) * Matrix3x2.CreateRotation(float.DegreesToRadians(Rotation)) * Matrix3x2.CreateTranslation(Offset);

    internal Sprite? SpriteAt(int frame) => Frames.Length > 0 ? Frames[frame % Frames.Length] : Sprite;
}
