using NetMsg.Food;

namespace Kelvarin.Game;

/// <summary>A shelf for one type of food.</summary>
public sealed partial class FoodBoxList : Component
{
    [Stored] public Label SelectedFoodDes;

    /// <summary>Holds the description; hidden while there is none.</summary>
    [Stored] SceneObject _descriptionBox;
    [Stored] public FoodBox[] FoodBoxs = [];

    /// <summary>Adds slots to the shelf, and makes all of them smaller to fit. Call it while they are empty.</summary>
    public void MakeRoom(int count)
    {
        if (count <= FoodBoxs.Length) return;
        var row = FoodBoxs[0].Object.Parent!;
        row.Transform.LocalScale = new((float)FoodBoxs.Length / count);
        var added = Enumerable.Range(FoodBoxs.Length, count - FoodBoxs.Length).Select(_ => FoodBoxs[0].Object.Copy(row).Get<FoodBox>()!);
        FoodBoxs = [.. FoodBoxs, .. added];
    }

    public void Display(int index, FoodInfo food, FoodPanel foodPanel) => FoodBoxs[index].Display(food, this, foodPanel);

    public void SetDescribeInfo(string des)
    {
        SelectedFoodDes.Text = des;
        _descriptionBox.IsActive = des != "";
    }

    public void ClearDescribeInfo() => SetDescribeInfo("");
}
