using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class UpgradeLvlCfg
{
    /// <summary>Data experience for the step up from this level.</summary>
    [Stored] public int ExpDataCost;
    [Stored] public string PhoneDesc = "";
    [Stored] public string AppstoreDesc = "";
}

/// <summary>The phone's own levels. The one above the last row is the top.</summary>
[AtLeast(1)]
public sealed partial class UpgradeCfg : ScriptIdCfg<UpgradeLvlCfg>
{
    [Stored] public string MaxLevelDesc = "";
}
