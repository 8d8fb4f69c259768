using Kelvarin.Data;
using NetMsg.Dragon;
using NetMsg.Equip;

namespace Kelvarin.Rules;

public enum AddPropertyType { Health, Attack }

public sealed partial class EquipCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Sprite] public string Icon = "";
    [Stored] public string Description = "";

    /// <summary>Against attacks of its element.</summary>
    [Stored] public int Defense;
    [Stored] public DragonAttribute ElementType;
    [Stored] public AddPropertyType AddPropertyType;
    [Stored] public int AddPropertyValue;

    /// <summary>Only a fusion of two dragons gives it.</summary>
    [Stored] public bool IsDragonBall;

    /// <summary>What one more level brings.</summary>
    public UpgradeIncInfo GetIncrease() => new(
        AddPropertyType == AddPropertyType.Health ? AddPropertyValue : 0,
        AddPropertyType == AddPropertyType.Attack ? AddPropertyValue : 0,
        ElementType == DragonAttribute.Ice ? Defense : 0,
        ElementType == DragonAttribute.Fire ? Defense : 0,
        ElementType == DragonAttribute.Storm ? Defense : 0,
        ElementType == DragonAttribute.Poison ? Defense : 0);
}

/// <summary>Pieces by id, from 1. Unlike in an id table, a missing one is an error.</summary>
[AtLeast(1)]
public sealed partial class EquipCfgs
{
    [Stored] public int FullLevel;
    [Stored] public string EquipFull = "";
    [Stored] public EquipCfg[] _table = [];
    [Stored] public int[] _capacitys = [];

    public EquipCfg this[int index] => _table[index - 1];

    public int Length => _table.Length;

    /// <summary>Pieces that the bag holds at that level of the dragon's app.</summary>
    public int GetCapacity(int appLevel) => _capacitys[appLevel - 1];
}
