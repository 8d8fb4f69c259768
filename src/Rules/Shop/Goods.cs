using Kelvarin.Data;
using NetMsg.Player;

namespace Kelvarin.Rules;

public enum GoodsType { Equipment, Diamond, Fruit, EquipmentFragment, Power }

/// <summary>What a store can sell.</summary>
public sealed partial class Goods
{
    [Stored] public GoodsType Type;
    [Stored] public string Name = "";
    [Stored, Sprite] public string Icon = "";
    [Stored] public int LevelOrAmount;
    [Stored] public MoneyType MoneyType;
    [Stored] public int Price;

    /// <summary>Left empty for equipment, whose offer then tells what it adds.</summary>
    [Stored] public string Desc = "";

    /// <summary>For fruit and equipment, the row of their table.</summary>
    [Stored] public int ItemId;

    /// <summary>How many an offer of the shop holds.</summary>
    [Stored] public int Stock = 1;

    /// <summary>How many a day's offer of the duel store holds at that level of the duel app.</summary>
    public int StockAt(int appLevel) => Type == GoodsType.Equipment ? 1 : appLevel;

    /// <summary>What one purchase gives.</summary>
    public CompoundReward ToReward() => Type switch
    {
        GoodsType.Equipment => new(RewardType.Equip, [ItemId, LevelOrAmount], 1),
        GoodsType.Fruit => new(RewardType.Food, [ItemId], LevelOrAmount),
        GoodsType.Diamond => new(RewardType.Diamond, [], LevelOrAmount),
        GoodsType.EquipmentFragment => new(RewardType.Material, [], LevelOrAmount),
        _ => new(RewardType.Stamina, [], LevelOrAmount),
    };
}
