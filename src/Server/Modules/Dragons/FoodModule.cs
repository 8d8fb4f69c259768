/*
 * Keeps the amount of each food a player has; rewards add to it through Grant, and DragonModule
 * takes from it with TryTake when a dragon eats.
 */
using NetMsg.Food;

namespace Kelvarin.Server;

[StoredName("PlayerFoods", Aliases = ["Larder"])]
sealed partial class PlayerFoods
{
    /// <summary>Amounts by food id.</summary>
    [Stored] public Dictionary<int, int> Foods = [];

    public void Add(int foodId, int amount) => Foods[foodId] = Balance.Add(Foods.GetValueOrDefault(foodId), amount);

    /// <summary>Takes one; false if there is none.</summary>
    public bool TryTake(int foodId)
    {
        if (Foods.GetValueOrDefault(foodId) == 0) return false;
        // An amount that reaches 0 keeps its entry, which GetAll filters out.
        Foods[foodId]--;
        return true;
    }
}

sealed class FoodModule : Module
{
    public GetFoodInfoP GetAll(Player player, GetFoodInfoQ _) =>
        new([.. player.Get<PlayerFoods>().Foods.Where(food => food.Value > 0).Select(food => new FoodInfo(food.Key, food.Value))]);

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Food) return false;
        // A food reward with a bad amount or id counts as handled but gives nothing.
        if (reward.Amount <= 0 || reward.Args is not [var id, ..] || Table<FoodCfgs>()[id] is null) return true;
        player.Get<PlayerFoods>().Add(id, reward.Amount);
        player.Push(new NoticeNewFoodP(new(id, reward.Amount)));
        return true;
    }
}
