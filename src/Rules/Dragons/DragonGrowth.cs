namespace Kelvarin.Rules;

/// <summary>
/// A dragon's stats. Client and server compute them separately, so each step must stay in single precision and in this order.
/// </summary>
public static class DragonGrowth
{
    public static int GetMaxHealth(int level, int growth, int baseHealth) => (int)MathF.Floor(level / 3f * growth + baseHealth);

    public static int GetAttack(int level, int growth, int baseAttack) => (int)MathF.Floor(growth * 0.25f * level / 3 + baseAttack);

    /// <summary>The same share of a new maximum.</summary>
    public static int ScaleHealth(int health, int oldMax, int newMax) => (int)MathF.Floor((float)health / oldMax * newMax);

    /// <summary>A fight leaves at least 1.</summary>
    public static int GetHealthAfterFight(int maxHealth, float share) => Math.Max(1, (int)(maxHealth * share));

    /// <summary>Data experience for letting a dragon go.</summary>
    public static int GetReleaseReward(int happiness) => (int)MathF.Pow(happiness / 5f, 2) + happiness / 2 + 10;
}
