using NetMsg.Food;

namespace Kelvarin.Game;

/// <summary>A shelf for one type of food.</summary>
public sealed partial class FoodBoxList : Component
{
    [Stored] public Label SelectedFoodDes;
    [Stored] public FoodBox[] FoodBoxs = [];

    /// <summary>Puts the food into a slot; one beyond the shelf's end is ignored.</summary>
    public void Display(int index, FoodInfo food, FoodPanel foodPanel) =>
        FoodBoxs.ElementAtOrDefault(index)?.Display(food, this, foodPanel);

    public void SetDescribeInfo(string des) => SelectedFoodDes.Text = des;
    public void ClearDescribeInfo() => SelectedFoodDes.Text = "";
}
