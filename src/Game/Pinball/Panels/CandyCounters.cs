using NetMsg.Music;

namespace Kelvarin.Game.Pinball;

/// <summary>A row with an icon and a number for each of the first foods. Each child holds one of both.</summary>
public sealed partial class CandyCounters : AssetNodeWidget
{
    public void Display(List<PinballFoodReward> candies)
    {
        var foods = Helper.getCfg<FoodCfgs>(AssetRoot);
        for (int foodId = 1; foodId <= Object.Children.Count; foodId++)
        {
            Object.Child(foodId - 1).GetInChildren<Image>()!.Sprite = foods[foodId]!.Icon.LoadSprite(AssetRoot);
            SetAmount(foodId, 0);
        }
        foreach (var candy in candies) SetAmount(candy.FoodId, candy.Number);
    }

    /// <summary>Ignores a food that has no counter.</summary>
    public void SetAmount(int foodId, int number)
    {
        if (foodId <= Object.Children.Count) Object.Child(foodId - 1).GetInChildren<Label>()!.Text = $"{number:D2}";
    }
}
