namespace Script.UI.CardBattle.Servers.Battlefields;

public interface IBeAttackedable
{
    void BeAttack();
}

public interface IBeHurtable
{
    Fighter Fighter { get; }

    void BeHurt();
}

/// <summary>The attack in progress, which skills and buffs read and change. A nested attack overwrites it.</summary>
public sealed class AttackContext
{
    public Card? Attacker { get; private set; }

    public int AttackTimes { get; set; }

    /// <summary>Damage of the current strike.</summary>
    public int AttackPower { get; set; }

    /// <summary>What the current strike hits.</summary>
    public List<IBeAttackedable> Targets { get; } = [];

    internal void ReSet(Card attacker)
    {
        Attacker = attacker;
        AttackTimes = 1;
        AttackPower = attacker.Attack;
        Targets.Clear();
    }

    internal void ReSetAttack(int attack) => AttackPower = attack;
}
