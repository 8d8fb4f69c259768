using Kelvarin.Data;
using NetMsg.Dragon;

namespace Kelvarin.Rules;

public enum FoodType { Sugar, Cake, Fruit }

public enum FoodEffect { HealthPercent, HealthPoint, Level, LevelExp }

public sealed partial class FoodConfig
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored, Sprite] public string Icon = "";
    [Stored, Sprite] public string RewardIcon = "";
    [Stored] public string Description = "";
    [Stored] public FoodType FoodType;
    [Stored] public int HappyInc;
    [Stored] public int FriendInc;
    [Stored] public FoodEffect Effect;
    [Stored, Template] public string Model = "";

    /// <summary>How much the effect does.</summary>
    [Stored] public int[] Parameters = [];

    /// <summary>What the effect does to a dragon of that element; null if it does nothing. Fruit helps only its own.</summary>
    public FoodGain? GetGain(DragonAttribute element)
    {
        int amount = Parameters[0];
        return Effect switch
        {
            FoodEffect.HealthPercent => new(PropertyType.HP, amount, "%", (dragon, _) => dragon.ModifyHealth(Share(dragon.HpMax, amount))),
            FoodEffect.HealthPoint when Parameters[1] != (int)element => null,
            FoodEffect.HealthPoint => new(PropertyType.HP, amount, "", (dragon, _) => dragon.ModifyHealth(amount)),
            FoodEffect.Level => new(PropertyType.Lv, amount, "", (dragon, _) => dragon.ModifyLevel(amount)),
            FoodEffect.LevelExp => new(PropertyType.Lv, amount, "%", (dragon, needExp) => dragon.ModifyExp(Share(needExp, amount))),
            _ => throw new InvalidOperationException($"{Name}: the effect {Effect} does nothing yet"),
        };
    }

    static int Share(int whole, int percent) => (int)MathF.Floor((float)whole * percent / 100);
}

/// <summary>The effect of a food: what rises over the dragon, and the change itself.</summary>
/// <param name="Apply">Also receives the experience that the dragon's level needs.</param>
public sealed record FoodGain(PropertyType Property, int Amount, string Unit, Action<Dragon, int> Apply);

public sealed partial class FoodCfgs : ScriptIdCfg<FoodConfig>;
