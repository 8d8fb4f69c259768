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

    /// <summary>Health for a dragon of that element. Fruit helps only its own.</summary>
    public int GetHealth(int maxHealth, DragonAttribute element) => Effect switch
    {
        FoodEffect.HealthPercent => (int)MathF.Floor((float)maxHealth * Parameters[0] / 100),
        FoodEffect.HealthPoint when Parameters[1] == (int)element => Parameters[0],
        _ => 0,
    };

    public int GetLevels() => Effect == FoodEffect.Level ? Parameters[0] : 0;

    /// <summary>A share of the experience that the dragon has not spent yet.</summary>
    public int GetExp(int unspent) => Effect == FoodEffect.LevelExp ? (int)MathF.Floor((float)unspent * Parameters[0] / 100) : 0;
}

public sealed partial class FoodCfgs : ScriptIdCfg<FoodConfig>;
