using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum CommodityType { Coin, Diamond, DuelCoin, Egg, EquipFragment, CracklingCake }

public sealed partial class PrisonCommodityCfg
{
    [Stored] public int Id;
    [Stored] public CommodityType Type;
    [Stored] public string Name = "";

    /// <summary>Stamina.</summary>
    [Stored] public int Cost;
}

[AtLeast(1)]
public sealed partial class PrisonCommodityCfgs : ScriptIdCfg<PrisonCommodityCfg>;
