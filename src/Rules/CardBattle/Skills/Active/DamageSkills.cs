/*
 * Hurts or kills cards, and in one case crystals, on targets picked beforehand. ActiveSkill.Use
 * checks the picks against GetChoser and then calls InnerUse, which for most skills here leads to
 * Apply. Damage goes through Hurt or the hurt context, while outright kills and sacrifices set
 * Health to 0. The computer draws from PreferredTargets, which nothing filters by CanTarget, so an
 * override has to stay within the candidates itself.
 */
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that hurt or kill.

public sealed class Skill4(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target) => Hurt(target, 1);

    /// <summary>
    /// Negating the key turns Highest into lowest: healths 3 and 1 give keys -3 and -1, so the card
    /// with 1 is preferred.
    /// </summary>
    protected override CardGroup PreferredTargets() => EnemyCards.Highest(c => -c.Health);
}

public sealed class Skill12(Card owner) : TwoTargetsSkill(owner)
{
    protected override void Apply(Card own, Card enemy)
    {
        own.Health = 0;
        enemy.Health = 0;
    }

    /// <summary>
    /// Aim indexes into its group, so an empty enemy side has to return null first.
    /// </summary>
    public override List<SkillParameter>? GetAIParameters() =>
        EnemyCards.IsEmpty ? null : [Aim(OwnCards.Highest(c => -c.Health)), Aim(EnemyCards.Highest(c => c.Health))];
}

public sealed class Skill17(Card owner) : ActiveSkill(owner)
{
    public override List<ActiveSkillChoser> GetChoser() =>
        [new ActiveSkillColumnChoser(Fighter.PlayerId, Camp.Both, [0, 1, 2], includeCrystal: true)];

    protected override void InnerUse(UseSkill use)
    {
        // Accepts has already checked for a column parameter with exactly one pick from 0 to 2, so
        // the cast and the index hold.
        int column = ((SkillColumnParameter)use.Parameters[0]).Columns[0];
        foreach (var card in Board.GetColumnCards(Fighter, Camp.Both, column)) Hurt(card, 1);
        foreach (var crystal in Board.GetFighterCrystals(Fighter, Camp.Both, column)) crystal.BeHurt();
    }
}

public sealed class Skill20(Card owner) : EnemyColumnSkill(owner)
{
    protected override void Apply(int column)
    {
        foreach (var card in Board.GetColumnCards(Fighter, Camp.Enemy, column)) Hurt(card, 1);
    }
}

public sealed class Skill21(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => EnemyCards;

    protected override bool CanTarget(Card card) => card.IsGuard;

    protected override void Apply(Card target) => target.Health = 0;

    /// <summary>
    /// Repeats the guard condition of CanTarget, because Use would refuse any other card.
    /// </summary>
    protected override CardGroup PreferredTargets() => EnemyCards.Where(c => c.IsGuard).Highest(c => c.Cfg.Price);
}

public sealed class Skill27(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target) => Hurt(target, 2);

    protected override CardGroup PreferredTargets() => EnemyCards.Highest(c => c.Health);
}

public sealed class Skill30(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => Board.GetColumnCards(Fighter, Camp.Both, Column);

    protected override void Apply(Card target) => Hurt(target, 2);

    /// <summary>
    /// Narrower than Candidates, which span both camps, so that the computer doesn't aim at its own
    /// cards.
    /// </summary>
    protected override CardGroup PreferredTargets() => Board.GetColumnCards(Fighter, Camp.Enemy, Column).ToGroup();
}

public sealed class Skill40(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => EnemyCards;

    protected override void Apply(Card target)
    {
        // Owner's health has to be read before it is set to 0 below, or the context would receive
        // 0.
        Server.HurtContext.Set(target, Owner.Health, ignorePassive: false);
        target.BeHurt();
        Owner.Health = 0;
    }

    protected override CardGroup PreferredTargets() => EnemyCards.Highest(c => c.Health);
}

public sealed class Skill48(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => OwnCards;

    protected override bool CanTarget(Card card) => !card.IsGuard;

    protected override void Apply(Card target)
    {
        Server.HurtContext.Set(Owner, target.Health, ignorePassive: false);
        target.Health = 0;
        // Covers both sides, Owner included. Poison cards survive this loop, but a Poison target
        // has already been killed above.
        foreach (var card in AllCards)
        {
            if (card.Cfg.Property != CardProperty.Poison) card.Health = 0;
        }
    }
}

public sealed class Skill59(Card owner) : CardTargetSkill(owner)
{
    protected override bool CanTarget(Card card) => card.HasMark;

    /// <summary>
    /// The damage equals the target's present health, so a marked card with 5 health takes 5.
    /// </summary>
    protected override void Apply(Card target) => Hurt(target, target.Health, ignorePassive: true);
}

public sealed class Skill69(Card owner) : CardTargetSkill(owner)
{
    protected override void Apply(Card target)
    {
        // Points that the side owes are neither spent nor forgiven.
        int spent = Math.Max(0, Fighter.Stamina);
        // Stamina 3 drops to 0 and deals 3; stamina -2 gives spent 0 and stays at -2.
        Fighter.Stamina -= spent;
        Hurt(target, spent);
    }
}

public sealed class Skill70(Card owner) : TwoTargetsSkill(owner)
{
    /// <summary>
    /// The two conditions are opposites: a Fire card is given up to hurt an enemy that isn't Fire.
    /// </summary>
    protected override bool CanSacrifice(Card card) => card.Cfg.Property == CardProperty.Fire;

    protected override bool CanTarget(Card card) => card.Cfg.Property != CardProperty.Fire;

    protected override void Apply(Card own, Card enemy)
    {
        own.Health = 0;
        Hurt(enemy, 4);
    }
}
