using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum FogMode : byte { Linear = 1, Exponential, ExponentialSquared }

public sealed partial class FogData
{
    [Stored] public Color FogColor = Color.White;
    [Stored] public float FogDensity = 0.01f;
    [Stored] public float FogEndDistance = 300;
    [Stored] public FogMode FogMode = FogMode.ExponentialSquared;
    [Stored] public float FogStartDistance;
}

/// <summary>The light of a scene that has no source.</summary>
public sealed partial class AmbientData
{
    /// <summary>Reaches all lit surfaces alike.</summary>
    [Stored] public Color Color = new(0.35f, 0.35f, 0.35f);

    /// <summary>The colour of the surroundings, which the toon shader adds along the right edge of a model.</summary>
    [Stored] public Color Rim = new(0.125f, 0.25f, 0.416f);
}

/// <summary>Where a renderer's part of the light map with this index lies: scale in X and Y, offset in Z and W.</summary>
[Stored]
public readonly partial record struct LightMapRecord(int Index, Vector4 ScaleOffset);

/// <summary>A scene's settings: everything besides its objects.</summary>
public sealed partial class SceneData
{
    /// <summary>Null for no fog.</summary>
    [Stored] public FogData? FogData;

    /// <summary>Null: the default ambient light.</summary>
    [Stored] public AmbientData? AmbientData;

    /// <summary>Names of light-map textures, in the order of their index.</summary>
    [Stored] public string[] LightMaps = [];

    /// <summary>Light-map areas by the renderer's component index in the map.</summary>
    [Stored] public Dictionary<int, LightMapRecord> LightMapRecords = [];
}
