using NetMsg.Player;

namespace Kelvarin.Rules;

/// <summary>Rewards of the tables in the form in which they are given.</summary>
public static class Rewards
{
    /// <summary>
    /// Null for an empty entry. What <c>Args</c> holds depends on the kind: the thing's id first, an equipment's level after it.
    /// </summary>
    public static CompoundReward? ToCompound(this RewardBase? reward) => reward switch
    {
        DiamondReward => new(RewardType.Diamond, [], reward.Number),
        StaminaReward => new(RewardType.Stamina, [], reward.Number),
        MaterialReward => new(RewardType.Material, [], reward.Number),
        GiftReward gift => new(RewardType.Gift, [gift.CfgId], reward.Number),
        FoodReward food => new(RewardType.Food, [food.CfgId], reward.Number),
        EquipReward equip => new(RewardType.Equip, [equip.CfgId, equip.Level], reward.Number),
        _ => null,
    };

    /// <summary>Whether nothing of the reward is lost to a player with this stamina, which alone has a limit.</summary>
    public static bool FitsWhole(this CompoundReward reward, int stamina, PlayerCfg cfg) =>
        reward.Type != RewardType.Stamina || stamina + reward.Amount <= cfg.StaminaMax;
}
