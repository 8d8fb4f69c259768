using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Flat shapes lie in the x-y plane, facing a flat scene's viewer. Shapes that emit one way emit upwards.</summary>
public enum ParticleShape
{
    /// <summary>Outwards in the x-y plane. An arc of less than 360 degrees is centred on "up".</summary>
    Circle,
    Sphere,
    Hemisphere,

    /// <summary>From its base, upwards within <see cref="ShapeModule.Angle"/>.</summary>
    Cone,
    ConeVolume,

    /// <summary>A ring around the z axis, outwards from the middle of its tube.</summary>
    Donut,

    /// <summary>A line along x, <see cref="ShapeModule.Radius"/> to each side.</summary>
    Edge,

    /// <summary>One unit a side, like the boxes; <see cref="ShapeModule.Scale"/> gives the size.</summary>
    Rectangle,
    Box,
    BoxShell,
    BoxEdge,

    /// <summary>Along the normals of <see cref="ShapeModule.Mesh"/>, or of the mesh that the named renderer shows.</summary>
    Mesh,

    /// <summary>Where <see cref="ShapeModule.Sprite"/>, or the sprite that the named renderer shows, is opaque.</summary>
    Sprite,
}

/// <summary>How births follow each other along an arc, an edge or a mesh.</summary>
public enum ShapeOrder
{
    Random,
    Loop,
    PingPong,

    /// <summary>The particles of a burst are spread evenly.</summary>
    BurstSpread,
}

public enum ColorChannel { Red, Green, Blue, Alpha }

/// <summary>Where particles are born and in which direction they start. Without it they start at the emitter, upwards.</summary>
public sealed partial class ShapeModule : ParticleModule
{
    /// <summary>How often a point is drawn anew when it falls on a clear pixel.</summary>
    const int MostTries = 16;

    [Stored] public ParticleShape ShapeType { get; set; }
    [Stored] public float Radius { get; set; }

    /// <summary>1 fills the shape; 0 keeps to its rim.</summary>
    [Stored] public float RadiusThickness { get; set; } = 1;

    /// <summary>Degrees of a round shape that are used.</summary>
    [Stored] public float Arc { get; set; } = 360;

    /// <summary>Degrees between a cone's axis and its side.</summary>
    [Stored] public float Angle { get; set; } = 25;

    /// <summary>The height of a cone's volume.</summary>
    [Stored] public float Length { get; set; } = 1;

    /// <summary>The radius of a donut's tube.</summary>
    [Stored] public float DonutRadius { get; set; } = 0.2f;

    /// <summary>How far a box's shell or edges reach inwards on each axis, from 0 to 1.</summary>
    [Stored] public Vector3 BoxThickness { get; set; }

    /// <summary>The order along the arc, the edge or the mesh.</summary>
    [Stored] public ShapeOrder Order { get; set; }

    /// <summary>Allows only multiples of this share of the arc, the edge or the mesh; 0 allows every place.</summary>
    [Stored] public float Spread { get; set; }

    /// <summary>Rounds a second of a looping <see cref="Order"/>.</summary>
    [Stored] public MinMaxCurve Speed { get; set; } = 1;

    [Stored] public Vector3 Position { get; set; }
    [Stored] public Quaternion Rotation { get; set; } = Quaternion.Identity;
    [Stored] public Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>Turns each particle so that its right side points where it starts to go.</summary>
    [Stored] public bool AlignToDirection { get; set; }

    /// <summary>Blends the direction towards a random one, from 0 to 1.</summary>
    [Stored] public float RandomDirectionAmount { get; set; }

    /// <summary>Blends the direction towards "away from the middle", from 0 to 1.</summary>
    [Stored] public float SphericalDirectionAmount { get; set; }

    /// <summary>Moves each start position by up to this distance on every axis.</summary>
    [Stored] public float RandomPositionAmount { get; set; }

    /// <summary>Lies over the shape; it decides where particles may start, and can colour them.</summary>
    [Stored] public Texture? Texture { get; set; }

    [Stored] public ColorChannel TextureClipChannel { get; set; } = ColorChannel.Alpha;

    /// <summary>No particle starts where the channel of the texture or the sprite is this low.</summary>
    [Stored] public float TextureClipThreshold { get; set; } = 0.1f;

    [Stored] public bool TextureColorAffectsParticles { get; set; }
    [Stored] public bool TextureAlphaAffectsParticles { get; set; }
    [Stored] public bool TextureBilinearFiltering { get; set; }

    /// <summary>A point in the emitter's space; false if no place was found that the texture allows.</summary>
    /// <param name="turn">The particle's place among those born together, from 0 to 1.</param>
    internal bool TrySample(ParticleSystem system, float turn, out ShapePoint point)
    {
        var random = system.Random;
        for (int i = 0; i < MostTries; i++)
        {
            point = Sample(system, Along(system, turn));
            if (Texture is { IsDestroyed: false } texture) point = Tinted(point, texture, point.Uv);
            if (point.IsClipped) continue;

            var direction = point.Direction;
            if (SphericalDirectionAmount > 0)
                direction = Vector3.Lerp(direction, point.Position.DirectionOr(direction), SphericalDirectionAmount);
            if (RandomDirectionAmount > 0) direction = Vector3.Lerp(direction, random.Direction(), RandomDirectionAmount);
            point = point with
            {
                Position = Vector3.Transform(point.Position * Scale, Rotation) + Position + random.InCube() * RandomPositionAmount,
                Direction = Vector3.Transform(direction.DirectionOr(Vector3.UnitY), Rotation),
            };
            return true;
        }
        point = default;
        return false;
    }

    float Along(ParticleSystem system, float turn)
    {
        float rounds = system.Time * Speed.At(system.Time / system.Duration, 0.5f);
        float along = Order switch
        {
            ShapeOrder.Loop => rounds - MathF.Floor(rounds),
            ShapeOrder.PingPong => 1 - Math.Abs(Math.Abs(rounds) % 2 - 1),
            ShapeOrder.BurstSpread => turn,
            _ => system.Random.Next(),
        };
        return Spread > 0 ? MathF.Floor(along / Spread) * Spread : along;
    }

    ShapePoint Sample(ParticleSystem system, float along)
    {
        var random = system.Random;
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(90 + (along - 0.5f) * Arc));
        var outward = new Vector3(cos, sin, 0);
        return ShapeType switch
        {
            ParticleShape.Circle => Round(outward * Depth(random, 2), outward),
            ParticleShape.Sphere or ParticleShape.Hemisphere => OnSphere(random, cos, sin),
            ParticleShape.Cone or ParticleShape.ConeVolume => OnCone(random, new(cos, 0, sin)),
            ParticleShape.Donut => OnDonut(random, outward),
            ParticleShape.Edge => Round(new(along * 2 - 1, 0, 0), Vector3.UnitY),
            ParticleShape.Mesh => OnMesh(system, along),
            ParticleShape.Sprite => OnSprite(system),
            _ => OnBox(random),
        };
    }

    /// <summary>A distance from the middle, from 0 to 1, that fills the allowed part of a disc or a ball evenly.</summary>
    float Depth(ParticleRandom random, int dimensions)
    {
        float hollow = MathF.Pow(1 - Math.Clamp(RadiusThickness, 0, 1), dimensions);
        return MathF.Pow(float.Lerp(hollow, 1, random.Next()), 1f / dimensions);
    }

    ShapePoint Round(Vector3 unit, Vector3 direction) => new(unit * Radius, direction) { Uv = new Vector2(1 + unit.X, 1 - unit.Y) / 2 };

    ShapePoint OnSphere(ParticleRandom random, float cos, float sin)
    {
        float height = ShapeType == ParticleShape.Hemisphere ? random.Next() : random.Next() * 2 - 1;
        float ring = MathF.Sqrt(1 - height * height);
        var direction = new Vector3(cos * ring, height, sin * ring);
        return Round(direction * Depth(random, 3), direction);
    }

    ShapePoint OnCone(ParticleRandom random, Vector3 outward)
    {
        float depth = Depth(random, 2);
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(Angle) * depth);
        var direction = outward * sin + Vector3.UnitY * cos;
        float distance = ShapeType == ParticleShape.ConeVolume ? random.Next() * Length : 0;
        var onBase = outward * depth;
        return new(onBase * Radius + direction * distance, direction) { Uv = new Vector2(1 + onBase.X, 1 - onBase.Z) / 2 };
    }

    ShapePoint OnDonut(ParticleRandom random, Vector3 outward)
    {
        var (sin, cos) = MathF.SinCos(random.Next() * MathF.Tau);
        var direction = outward * cos + Vector3.UnitZ * sin;
        var onRing = Round(outward, direction);
        return onRing with { Position = onRing.Position + direction * DonutRadius * Depth(random, 2) };
    }

    ShapePoint OnBox(ParticleRandom random)
    {
        var position = random.InCube() / 2;
        if (ShapeType == ParticleShape.Rectangle) position.Z = 0;
        int pinnedAxes = ShapeType == ParticleShape.BoxEdge ? 2 : ShapeType == ParticleShape.BoxShell ? 1 : 0;
        int firstAxis = (int)(random.Next() * 3);
        for (int i = 0; i < pinnedAxes; i++)
        {
            int axis = (firstAxis + i) % 3;
            position[axis] = MathF.CopySign(1 - BoxThickness[axis] * random.Next(), position[axis]) / 2;
        }
        return new(position, Vector3.UnitY) { Uv = new(0.5f + position.X, 0.5f - position.Y) };
    }

    ShapePoint Tinted(ShapePoint point, Texture texture, Vector2 uv)
    {
        var texel = TextureSampling.ColorAt(texture, uv, TextureBilinearFiltering);
        float channel = new Vector4(texel.R, texel.G, texel.B, texel.A)[(int)TextureClipChannel];
        var tint = (TextureColorAffectsParticles ? texel : Color.White).WithAlpha(TextureAlphaAffectsParticles ? texel.A : 1);
        return point with { Color = point.Color * tint, IsClipped = point.IsClipped || channel <= TextureClipThreshold };
    }
}

/// <summary>Where one particle starts.</summary>
readonly record struct ShapePoint(Vector3 Position, Vector3 Direction)
{
    public Color Color { get; init; } = Color.White;

    /// <summary>The place in a texture that lies over the shape, from its upper left corner.</summary>
    public Vector2 Uv { get; init; }

    public bool IsClipped { get; init; }
}
