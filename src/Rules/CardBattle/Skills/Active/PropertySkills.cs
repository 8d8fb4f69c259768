/*
 * Rewrites health and attack relative to the configured values, to another card or to a fixed
 * number. Apply changes the accepted target, and PreferredTargets keeps the computer to cards for
 * which the change pays off, since most of these skills let a player aim at either side. Only the
 * skills that call Hurt deal damage as well.
 */
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that set a card's health or attack. Setting a value directly bypasses all damage triggers.

public sealed class Skill1(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target)
    {
        // With a configured 5, health 4 becomes 5, not 6. A card already above it, say at 7, needs
        // the check, because Min would pull it down to 5.
        if (target.Health < target.Cfg.Hp) target.Health = Math.Min(target.Cfg.Hp, target.Health + 2);
    }

    protected override CardGroup PreferredTargets() => OwnCards.ToGroup();
}

public sealed class Skill2(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target)
    {
        target.Health = target.Cfg.Hp;
        target.Attack = target.Cfg.Attack;
    }

    protected override CardGroup PreferredTargets()
    {
        // A reset also takes away gains, so raised enemies come first; own cards below their
        // configured values are the fallback.
        var raised = EnemyCards.Where(c => c.Health > c.Cfg.Hp || c.Attack > c.Cfg.Attack);
        return raised.Count > 0 ? raised : OwnCards.Where(c => c.Health < c.Cfg.Hp || c.Attack < c.Cfg.Attack);
    }
}

public sealed class Skill3(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target) => target.Health = 3;

    /// <summary>
    /// Setting 3 would gain nothing at 3 and lose health above it, so only cards at 2 or less
    /// qualify.
    /// </summary>
    protected override CardGroup PreferredTargets() => OwnCards.Where(c => c.Health <= 2);
}

public sealed class Skill15(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target)
    {
        int attack = target.Attack;
        target.Attack = target.Health;
        target.Health = attack;
    }

    /// <summary>
    /// Attack 4 and health 1 become attack 1 and health 4, so the swap weakens the enemy's attack.
    /// </summary>
    protected override CardGroup PreferredTargets() => EnemyCards.Where(c => c.Attack > c.Health);
}

public sealed class Skill22(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => OwnCards;

    protected override void Apply(Card target)
    {
        target.Attack++;
        Hurt(target, 1);
    }

    /// <summary>
    /// The filter runs after Highest: if even the healthiest card has 1 health, the group is empty
    /// and the skill stays unused, as the point of damage would use up that health.
    /// </summary>
    protected override CardGroup PreferredTargets() => OwnCards.Highest(c => c.Health).Where(c => c.Health >= 2);
}

public sealed class Skill23(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target) => target.Attack--;

    /// <summary>
    /// Apply has no lower limit; this filter keeps the computer from taking attack below 1.
    /// </summary>
    protected override CardGroup PreferredTargets() => EnemyCards.Where(c => c.Attack > 1);
}

public sealed class Skill49(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target)
    {
        target.Attack++;
        Hurt(Owner, 1);
    }

    /// <summary>
    /// Owner pays the health, so it is removed from the healthiest cards. If Owner alone is
    /// healthiest, nothing is left and the computer skips the skill.
    /// </summary>
    protected override CardGroup PreferredTargets()
    {
        var others = new CardGroup();
        foreach (var card in OwnCards.Highest(c => c.Health))
        {
            if (card != Owner) others.Add(card);
        }
        return others;
    }
}

public sealed class Skill61(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target) => target.Attack++;

    protected override CardGroup PreferredTargets() => OwnCards.ToGroup();
}

public sealed class Skill66(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target)
    {
        // Saved first, because the next line overwrites Owner's health.
        int health = Owner.Health;
        Owner.Health = target.Health;
        target.Health = health;
    }
}
