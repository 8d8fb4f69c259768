namespace Kelvarin.Rules;

public static class FightRules
{
    /// <param name="defense">Against the attacker's element, in percent.</param>
    public static int GetDamage(int attack, int defense) => (int)((100 - defense) * (double)attack / 100);
}
