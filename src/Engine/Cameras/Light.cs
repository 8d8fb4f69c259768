using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum LightType
{
    /// <summary>Infinitely far away: its light travels along its forward axis.</summary>
    Sun,

    /// <summary>Shines from its position to all sides, weaker with the distance.</summary>
    Lamp,

    /// <summary>A lamp that shines in a cone around its forward axis.</summary>
    Spot,
}

/// <summary>Which lamps win when there are more than a camera can use.</summary>
public enum LightRenderMode { Important = -1, Auto, NotImportant }

public enum LightShadows { None, Hard, Soft }

/// <summary>Light for the "lit" shader. A camera uses the first sun and the four most important lamps, the nearest first.</summary>
public sealed partial class Light : Component
{
    [Stored] public LightType Type { get; set; }
    [Stored] public Color Color { get; set; } = Color.White;
    [Stored] public float Intensity { get; set; } = 1;

    /// <summary>Tints the colour, in kelvin: 1900 is a candle, 6600 white, 12000 a blue sky. 0 leaves it as it is.</summary>
    [Stored] public float ColorTemperature { get; set; }

    /// <summary>Where a lamp's light ends, in world units.</summary>
    [Stored] public float Range { get; set; } = 10;

    /// <summary>The whole width of a spot's cone, in degrees.</summary>
    [Stored] public float SpotAngle { get; set; } = 30;

    /// <summary>The width of the part that has full light, in degrees.</summary>
    [Stored] public float InnerSpotAngle { get; set; } = 22;

    /// <summary>One bit for each layer whose meshes it lights.</summary>
    [Stored] public int CullingMask { get; set; } = -1;

    [Stored] public LightRenderMode RenderMode { get; set; }

    /// <summary>For the sun: how the shadows of <see cref="Projector"/>s look.</summary>
    [Stored] public LightShadows Shadows { get; set; } = LightShadows.Soft;

    /// <summary>For the sun: how dark those shadows are, from 0 to 1.</summary>
    [Stored] public float ShadowStrength { get; set; } = 1;

    internal Vector3 Radiance =>
        new Vector3(Color.R, Color.G, Color.B) * Intensity * (ColorTemperature > 0 ? Glow(ColorTemperature) : Vector3.One);

    internal Lamp ToLamp()
    {
        var cone = Vector4.UnitW;
        if (Type == LightType.Spot)
        {
            float outer = MathF.Cos(float.DegreesToRadians(SpotAngle / 2)), inner = MathF.Cos(float.DegreesToRadians(InnerSpotAngle / 2));
            cone = new Vector4(Transform.Forward, -outer) / Math.Max(inner - outer, 0.001f);
        }
        return new(new(Transform.Position, Math.Max(Range, 0.001f)), cone, Radiance, CullingMask);
    }

    protected override void OnEnable() => World.Part<Cameras>().Lights.Add(this);
    protected override void OnDisable() => World.Part<Cameras>().Lights.Remove(this);

    /// <summary>A fitted curve for the colour of a black body.</summary>
    static Vector3 Glow(float kelvin)
    {
        float t = Math.Clamp(kelvin, 1000, 40000) / 100;
        var color = t <= 66
            ? new Vector3(1, 0.390f * MathF.Log(t) - 0.632f, t <= 19 ? 0 : 0.543f * MathF.Log(t - 10) - 1.196f)
            : new Vector3(1.293f * MathF.Pow(t - 60, -0.133f), 1.130f * MathF.Pow(t - 60, -0.0755f), 1);
        return Vector3.Clamp(color, Vector3.Zero, Vector3.One);
    }
}
