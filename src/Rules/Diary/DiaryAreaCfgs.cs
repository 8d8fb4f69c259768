using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class DiaryAreaCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public Vector3 Position;

    /// <summary>Width and depth of the grid on which paths are found.</summary>
    [Stored] public Vector2i ScanRange;
    [Stored] public Vector3 ScanCentre;
    [Stored, Template] public string Prefab = "";
}

[AtLeast(1)]
public sealed partial class DiaryAreaCfgs : ScriptIdCfg<DiaryAreaCfg>
{
    /// <summary>Throws for an unknown name.</summary>
    public DiaryAreaCfg FindByName(string areaName) =>
        Array.Find(Table, area => area.Name == areaName) ?? throw new KeyNotFoundException($"There is no area \"{areaName}\"");
}
