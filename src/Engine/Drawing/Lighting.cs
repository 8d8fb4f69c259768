using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>The light that falls on a view's solid things. Parts are red, green and blue; 1 is full, more is brighter.</summary>
public sealed class Lighting
{
    public const int MostLamps = 4;

    /// <summary>Reaches everything alike.</summary>
    public Vector3 Ambient { get; set; } = Vector3.One;

    public Vector3 Sun { get; set; }

    /// <summary>The way the sun's light goes.</summary>
    public Vector3 SunWay { get; set; } = -Vector3.UnitY;

    /// <summary>None: the air is clear.</summary>
    public FogData? Fog { get; set; }

    /// <summary>From where one looks into the fog.</summary>
    public Vector3 Eye { get; set; }

    /// <summary>Where lamps are, with their reach as the fourth part.</summary>
    public Vector4[] LampPlaces { get; } = [Vector4.One, Vector4.One, Vector4.One, Vector4.One];

    public Vector3[] Lamps { get; } = new Vector3[MostLamps];
}
