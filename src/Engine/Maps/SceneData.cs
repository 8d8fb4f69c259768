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

/// <summary>A renderer's area in the light map with this index: scale in X and Y, offset in Z and W.</summary>
[Stored]
public readonly partial record struct LightMapRecord(int Index, Vector4 ScaleOffset);

/// <summary>A scene's settings: everything besides its objects.</summary>
public sealed partial class SceneData
{
    /// <summary>Null for no fog.</summary>
    [Stored] public FogData? FogData;

    /// <summary>Names of light-map textures, in the order of their index.</summary>
    [Stored] public string[] LightMaps = [];

    /// <summary>Light-map areas by the renderer's component index in the map.</summary>
    [Stored] public Dictionary<int, LightMapRecord> LightMapRecords = [];
}
