using NetMsg.Food;

namespace Kelvarin.Game;

/// <summary>A food on its shelf, with the number in stock.</summary>
public sealed partial class FoodItem : Selectable, IRecyclable, IFocusAble
{
    [Stored] public Label FoodCountText;
    [Stored] public Image FoodIcon;
    [Stored] public SceneObject Foucs;

    FoodPanel _foodPanel = null!;

    public FoodInfo FoodInfo { get; private set; } = null!;
    public FoodConfig FoodCfg { get; private set; } = null!;
    public FoodBoxList FoodBoxList { get; private set; } = null!;
    public int FoodCount => FoodInfo.Count;

    /// <summary>"Food11" for the food with the id 11.</summary>
    public string FocusName => Object.Name;

    protected override void OnCreate() => FoodIcon.Get<Button>()!.Clicked.Add(() => _foodPanel.SelectedFood(this));

    public void Display(FoodInfo foodInfo, FoodPanel breedFood, FoodBoxList foodBoxList)
    {
        (FoodInfo, _foodPanel, FoodBoxList) = (foodInfo, breedFood, foodBoxList);
        FoodCfg = BreedManager.Instance.FoodCfgs[foodInfo.CfgId]!;
        Object.Name = $"Food{FoodCfg.Id}";
        FoodIcon.Sprite = FoodCfg.Icon.LoadSprite(breedFood.AssetRoot);
        FoodCountText.Text = $"{FoodCount}";
        GuideManager.RegisterFocus(this);
    }

    public void ShowChoice()
    {
        Foucs.IsActive = true;
        FoodBoxList.SetDescribeInfo($"<b>{FoodCfg.Name}</b>\n{FoodCfg.Description}");
    }

    public void ClearChoice()
    {
        Foucs.IsActive = false;
        FoodBoxList.ClearDescribeInfo();
    }

    /// <summary>Shows the new count, and leaves the shelf when none is left.</summary>
    public void RefreshCount()
    {
        FoodCountText.Text = $"{FoodCount}";
        if (FoodCount > 0) return;
        Object.GetInParents<FoodBox>()!.Clear();
        _foodPanel.FreeFoodItemList.Free(this);
    }

    public void Recycle()
    {
        GuideManager.RemoveFocus(this);
        ClearChoice();
        Object.IsActive = false;
    }

    public void Dispose() => Object.Destroy();
}
