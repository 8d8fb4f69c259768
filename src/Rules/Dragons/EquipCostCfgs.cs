using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class EquipCostCfg
{
    [Stored] public int Level;

    /// <summary>To leave this level.</summary>
    [Stored] public int UpgradeGold;

    /// <summary>To leave this level.</summary>
    [Stored] public int UpgradeMatCount;

    /// <summary>Material that a piece of this level gives back.</summary>
    [Stored] public int ResolveCount;
}

public sealed partial class EquipCostCfgs : ScriptIdCfg<EquipCostCfg>;
