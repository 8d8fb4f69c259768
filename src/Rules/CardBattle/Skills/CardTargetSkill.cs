using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A skill aimed at one card.</summary>
public abstract class CardTargetSkill(Card owner) : ActiveSkill(owner)
{
    /// <summary>Any card on the board, unless a skill is narrower.</summary>
    protected virtual CardSequence Candidates => AllCards;

    protected virtual bool CanTarget(Card card) => true;

    protected abstract void Apply(Card target);

    /// <summary>The targets from which the computer picks one at random; an empty group leaves the skill unused.</summary>
    protected virtual CardGroup PreferredTargets() => default;

    public sealed override List<ActiveSkillChoser> GetChoser()
    {
        List<int> positions = [];
        foreach (var card in Candidates)
        {
            if (CanTarget(card)) positions.Add(card.Field.Position);
        }
        return [new ActiveSkillCardChoser(Fighter.PlayerId, positions)];
    }

    public sealed override List<SkillParameter>? GetAIParameters()
    {
        var cards = PreferredTargets();
        return cards.Count == 0 ? null : [Aim(cards)];
    }

    protected sealed override void InnerUse(UseSkill use) => Apply(Target(use, 0));
}

/// <summary>A skill that wants two cards.</summary>
public abstract class TwoTargetsSkill(Card owner) : ActiveSkill(owner)
{
    protected virtual bool CanSacrifice(Card card) => true;

    protected virtual bool CanTarget(Card card) => true;

    /// <summary>The first is one of the owner's side, the second an enemy.</summary>
    protected abstract void Apply(Card own, Card enemy);

    public sealed override List<ActiveSkillChoser> GetChoser()
    {
        List<int> own = [], enemies = [];
        foreach (var card in OwnCards)
        {
            if (CanSacrifice(card)) own.Add(card.Field.Position);
        }
        foreach (var card in EnemyCards)
        {
            if (CanTarget(card)) enemies.Add(card.Field.Position);
        }
        return [new ActiveSkillCardChoser(Fighter.PlayerId, own), new ActiveSkillCardChoser(Fighter.PlayerId, enemies)];
    }

    protected sealed override void InnerUse(UseSkill use) => Apply(Target(use, 0), Target(use, 1));
}
