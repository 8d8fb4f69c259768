namespace Kelvarin.Rules;

/// <summary>The maximum rewards of a pinball round. The client counts them, and both sides apply these limits.</summary>
public static class PinballReward
{
    const int MostGold = 20_000, MostOfAFood = 99;

    public static int LimitGold(int gold) => Math.Clamp(gold, 0, MostGold);

    public static int LimitFood(int number) => Math.Clamp(number, 0, MostOfAFood);
}
