using NetMsg.Food;

namespace Kelvarin.Server;

[StoredName("PlayerFoods", Aliases = ["Larder"])]
sealed partial class PlayerFoods
{
    /// <summary>Amounts by food id.</summary>
    [Stored] public Dictionary<int, int> Foods = [];
}

sealed class FoodModule : Module
{
    public GetFoodInfoP GetAll(Player player, GetFoodInfoQ _) =>
        new([.. player.Get<PlayerFoods>().Foods.Where(food => food.Value > 0).Select(food => new FoodInfo(food.Key, food.Value))]);

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.Food) return false;
        if (reward.Amount <= 0 || reward.Args is not [var id, ..] || Table<FoodCfgs>()[id] is null) return true;
        var foods = player.Get<PlayerFoods>().Foods;
        foods[id] = foods.GetValueOrDefault(id) + reward.Amount;
        player.Push(new NoticeNewFoodP(new(id, reward.Amount)));
        return true;
    }
}
