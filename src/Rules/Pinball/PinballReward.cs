namespace Kelvarin.Rules;

/// <summary>The maximum rewards of a pinball round. The client counts them, and both sides apply these limits.</summary>
public static class PinballReward
{
    // A won round pays under 1,000 gold. One that is drawn out with revivals earns about one gold a second on top.
    const int MostGold = 3_000, MostOfAFood = 50;

    /// <param name="spent">What the round has spent on food. It counts towards the same limit.</param>
    public static int LimitGold(int gold, int spent = 0) => Math.Clamp(gold, 0, MostGold - spent);

    public static int LimitFood(int number) => Math.Clamp(number, 0, MostOfAFood);

    /// <summary>
    /// The gold that so many of a food cost in the round: each kind lies on the table once, and the shop sells more. Null if the round
    /// can't bring them.
    /// </summary>
    public static int? CostOf(int foodId, int number, PinballManagerCfg table, PinballShopCfgs shop)
    {
        int bought = Math.Max(0, number - table.CandyInfos.Count(candy => candy.CandyId == foodId));
        if (bought == 0) return 0;
        var goods = Array.Find(shop.Table, goods => goods.FoodId == foodId);
        return goods is null ? null : bought * goods.Gold / goods.Number;
    }
}
