/*
 * Describes foods, one row each, looked up by ids that start at 1. Dragon.Eat applies a row: first
 * the gain from its effect, then the happiness, then the friendship.
 */
using Kelvarin.Data;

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
    /// <summary>
    /// Added even if the effect gives the dragon nothing.
    /// </summary>
    [Stored] public int HappyInc;
    /// <summary>
    /// Counts only for a dragon whose GrowthExp is at least 100.
    /// </summary>
    [Stored] public int FriendInc;
    [Stored] public FoodEffect Effect;
    [Stored, Template] public string Model = "";

    /// <summary>How much the effect does.</summary>
    [Stored] public int[] Parameters = [];
}

public sealed partial class FoodCfgs : ScriptIdCfg<FoodConfig>;
