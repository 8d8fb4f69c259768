using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum LightType
{
    /// <summary>Far away: its light goes everywhere along the way it looks.</summary>
    Sun,

    /// <summary>Shines from its place to all sides, weaker with the distance.</summary>
    Lamp,
}

/// <summary>Light for solid things. The first sun and the four lamps nearest to the camera count.</summary>
public sealed partial class Light : Component
{
    [Stored] public LightType Type { get; set; }
    [Stored] public Color Color { get; set; } = Color.White;
    [Stored] public float Intensity { get; set; } = 1;

    /// <summary>Where a lamp's light ends, in world units.</summary>
    [Stored] public float Range { get; set; } = 10;

    internal Vector3 Strength => new Vector3(Color.R, Color.G, Color.B) * Intensity;

    protected override void OnEnable() => World.Part<Cameras>().Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Remove(this);
}
