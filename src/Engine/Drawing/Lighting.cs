using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>A point or spot light as shaders get it.</summary>
/// <param name="Place">XYZ is the position, W the range.</param>
/// <param name="Cone">The dot product with (direction of the light, 1), clamped, is the share of light in that direction.</param>
/// <param name="Mask">One bit for each layer that it lights.</param>
public readonly record struct Lamp(Vector4 Place, Vector4 Cone, Vector3 Color, int Mask);

/// <summary>The lights of one view. Colours are red, green and blue; 1 is full, more is brighter.</summary>
public sealed class Lighting
{
    public const int MaxLamps = 4;

    /// <summary>Full, even light, for views without lighting. It is shared: don't change it.</summary>
    public static Lighting Even { get; } = new();

    public Vector3 Ambient { get; set; } = Vector3.One;

    /// <summary>What the toon shader adds along the right edge of a model.</summary>
    public Vector3 Rim { get; set; }

    public Vector3 Sun { get; set; }

    /// <summary>The direction in which sunlight travels.</summary>
    public Vector3 SunWay { get; set; } = -Vector3.UnitY;

    /// <summary>One bit for each layer that the sun lights.</summary>
    public int SunMask { get; set; } = -1;

    /// <summary>How dark projected shadows are, from 0 to 1.</summary>
    public float ShadowStrength { get; set; } = 1;

    public bool HasSoftShadows { get; set; } = true;

    /// <summary>Null in clear air.</summary>
    public FogData? Fog { get; set; }

    /// <summary>At most <see cref="MaxLamps"/>.</summary>
    public List<Lamp> Lamps { get; } = new(MaxLamps);
}
