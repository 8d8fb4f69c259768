using NetMsg.Food;

namespace Kelvarin.Game;

/// <summary>One slot of a shelf.</summary>
public sealed partial class FoodBox : Component
{
    [Stored] SceneObject _shadowObj;

    FoodItem? _foodItem;

    public void Display(FoodInfo foodInfo, FoodBoxList foodBoxList, FoodPanel breedFood)
    {
        _shadowObj.IsActive = true;
        _foodItem ??= breedFood.FreeFoodItemList.Alloc(Object);
        _foodItem.Display(foodInfo, breedFood, foodBoxList);
    }

    /// <summary>Forgets the item, which goes back to the pool and may turn up in another slot.</summary>
    public void Clear()
    {
        _shadowObj.IsActive = false;
        _foodItem = null;
    }
}
