namespace Kelvarin.Rules;

/// <summary>The maximum rewards of a pinball round. The client counts them, and both sides apply these limits.</summary>
public static class PinballReward
{
    // A won round pays under 1,000 gold. One that is drawn out with revivals earns about one gold a second on top.
    const int MostGold = 3_000, MostOfAFood = 50;

    public static int LimitGold(int gold) => Math.Clamp(gold, 0, MostGold);

    public static int LimitFood(int number) => Math.Clamp(number, 0, MostOfAFood);
}
