namespace Kelvarin.Game;

/// <summary>Lets the card of a draw show food in place of a skin. Its picture and text are siblings of the other parts.</summary>
public sealed partial class CardItemControlWidget : Component
{
    [Stored] Image _foodIcon;
    [Stored] Label _foodDesc;

    public Image Icon => _foodIcon;
    public Label FoodDesc => _foodDesc;

    public void ChangeToCardMode()
    {
        foreach (var part in _foodIcon.Object.Parent!.Children) part.IsActive = part != _foodDesc.Object;
    }

    public void ChangeToFoodMode()
    {
        foreach (var part in _foodIcon.Object.Parent!.Children) part.IsActive = part == _foodDesc.Object || part == _foodIcon.Object;
    }
}
