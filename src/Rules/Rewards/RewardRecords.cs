using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A reward as the player sees it. The kinds say what it is.</summary>
public partial class RewardBase
{
    [Stored] public int Number;
    [Stored, Sprite] public string Icon = "";
    [Stored] public string Desc = "";
}

public sealed partial class DiamondReward : RewardBase;

public sealed partial class StaminaReward : RewardBase;

public sealed partial class MaterialReward : RewardBase;

public sealed partial class FoodReward : RewardBase
{
    [Stored] public int CfgId;
}

public sealed partial class EquipReward : RewardBase
{
    [Stored] public int CfgId;
    [Stored] public int Level;
}

public sealed partial class GiftReward : RewardBase
{
    [Stored] public int CfgId;
}
