namespace Kelvarin.Rules;

/// <summary>
/// Checks that the rewards of frames and missions exist; otherwise the player would be shown a reward that the server can't give.
/// </summary>
sealed class RewardChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var rewards = tables.Get<WishMissionCfgs>().Table
            .SelectMany(mission => mission.Rewards)
            .Concat(tables.Get<SetCfg>().UsableFrames.Select(frame => frame.ExtraReward));
        foreach (var reward in rewards.OfType<RewardBase>())
        {
            string? fault = reward switch
            {
                FoodReward food when tables.Get<FoodCfgs>()[food.CfgId] is null => $"there is no food {food.CfgId}",
                GiftReward gift when tables.Get<GiftItemCfg>()[gift.CfgId] is null => $"there is no gift {gift.CfgId}",
                EquipReward equip when equip.CfgId < 1 || equip.CfgId > tables.Get<EquipCfgs>().Length =>
                    $"there is no equipment {equip.CfgId}",
                _ when reward.ToCompound() is null => "a reward says its kind first, such as \"$type\": \"DiamondReward\"",
                _ => null,
            };
            if (fault is not null) faults.Add(reward, fault);
        }
    }
}
