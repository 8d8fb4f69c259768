using NetMsg.Food;

namespace Kelvarin.Game;

partial class Player
{
    public Food Food { get; } = new();
}

/// <summary>The stock of dragon food. Feeding is <see cref="Dragons.EatFoodReq"/>.</summary>
public sealed class Food() : ServerModule(ModuleEnum.Food)
{
    /// <summary>Null until loaded; holds only foods with a count of at least 1.</summary>
    OrderedDictionary<int, FoodInfo>? _foodDict;

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetFoodInfoP stock when _foodDict is null:
                _foodDict = [];
                foreach (var food in stock.Foods) _foodDict[food.CfgId] = food;
                break;
            case NoticeNewFoodP { New: var added } when _foodDict is not null:
                if (_foodDict.TryGetValue(added.CfgId, out var known)) known.Count = Balance.Add(known.Count, added.Count);
                else _foodDict[added.CfgId] = added;
                break;
        }
    }

    /// <summary>Returns the live stock by food id, loading it first if needed.</summary>
    public async CoroutineTask<OrderedDictionary<int, FoodInfo>> GetFoodInfoAsync()
    {
        if (_foodDict is null) await Gate.SendAsync(new GetFoodInfoQ());
        return _foodDict!;
    }

    /// <summary>0 until the stock has been loaded.</summary>
    public int GetCount(int foodId) => _foodDict?.GetValueOrDefault(foodId)?.Count ?? 0;

    /// <summary>Takes one from the stock; sends nothing.</summary>
    public void RemoveFood(int foodId)
    {
        if (_foodDict?.GetValueOrDefault(foodId) is { } food && --food.Count <= 0) _foodDict.Remove(foodId);
    }
}
