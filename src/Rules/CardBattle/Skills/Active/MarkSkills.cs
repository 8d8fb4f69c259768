/*
 * Lays buffs on the chosen card, row, column or position by constructing a buff with its attachers
 * and calling Attach. MarkSkill limits single targets to enemy cards that can be marked, while the
 * row and column skills accept a whole line and drop the marked cards when they build the attacher
 * list. Skills that override neither PreferredTargets nor GetAIParameters inherit an empty choice,
 * so the computer leaves them unused.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;
using static Kelvarin.Rules.CardSkillCfg;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that lay a buff on cards or positions.

/// <summary>A skill that marks one enemy card.</summary>
public abstract class MarkSkill(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => EnemyCards;

    protected override bool CanTarget(Card card) => card.CanBeMark;

    /// <summary>
    /// The enemy cards with the highest attack that are neither guards nor marked. The group is
    /// empty when there are none, and the computer then skips the skill.
    /// </summary>
    protected CardGroup StrongestVanguards() => EnemyCards.Where(c => !c.IsGuard && c.IsUnmarked).Highest(c => c.Attack);
}

public sealed class Skill8(Card owner) : MarkSkill(owner)
{
    protected override void Apply(Card target) => new Silent(Owner, [target], Buff.Endless).Attach();
}

public sealed class Skill10(Card owner) : MarkSkill(owner)
{
    protected override void Apply(Card target) => new DeathTrigger(Owner, [target], 1).Attach();
}

public sealed class Skill24(Card owner) : EnemyColumnSkill(owner)
{
    /// <summary>
    /// The player picks only a column, so marked cards in it have to be filtered out here rather
    /// than by the choser.
    /// </summary>
    protected override void Apply(int column) =>
        new Disarm(Owner, Board.GetColumnCards(Fighter, Camp.Enemy, column).Where(c => c.IsUnmarked).ToAttachers(), 1).Attach();
}

public sealed class Skill32(Card owner) : MarkSkill(owner)
{
    protected override void Apply(Card target) => new Disarm(Owner, [target], 1).Attach();

    protected override CardGroup PreferredTargets() => StrongestVanguards();
}

public sealed class Skill33(Card owner) : MarkSkill(owner)
{
    protected override void Apply(Card target) => new DeadthLink(Owner, [target], Buff.Endless).Attach();
}

public sealed class Skill39(Card owner) : MarkSkill(owner)
{
    protected override void Apply(Card target)
    {
        // Both buffs get the same target and the same duration of 3, so change the two durations
        // together.
        new Disarm(Owner, [target], 3).Attach();
        new DamageDeduction(Owner, [target], 3, threshold: 1, deduction: int.MaxValue).Attach();
    }

    protected override CardGroup PreferredTargets() => StrongestVanguards();
}

public sealed class Skill42(Card owner) : ActiveSkill(owner)
{
    /// <summary>
    /// The choser wants rows of the whole board, so the enemy's own rows 0 and 1 are converted
    /// first.
    /// </summary>
    public override List<ActiveSkillChoser> GetChoser() =>
        [new ActiveSkillRowChoser(Fighter.PlayerId, [Enemy.RelativelyRow2Absolute(0), Enemy.RelativelyRow2Absolute(1)])];

    protected override void InnerUse(UseSkill use)
    {
        int row = ((SkillRowParameter)use.Parameters[0]).Rows[0];
        new BloodModifier(Owner, Board.GetRowCards(row).Where(c => c.IsUnmarked).ToAttachers(), duration: -1, value: -1).Attach();
    }

    /// <summary>
    /// Picks the enemy row with more cards: 3 in front and 1 behind give row 0, 1 and 2 give row 1,
    /// and a tie is drawn at random. Without enemy cards it returns null.
    /// </summary>
    public override List<SkillParameter>? GetAIParameters()
    {
        int front = Board.GetRowCards(Fighter, Camp.Enemy, 0).ToGroup().Count;
        int back = Board.GetRowCards(Fighter, Camp.Enemy, 1).ToGroup().Count;
        if (front + back == 0) return null;
        int row = front > back ? 0 : front < back ? 1 : Server.Agent.Choices.Range(0, 2);
        // The comparison used the enemy's own row numbers, but Accepts compares with the
        // whole-board rows from GetChoser, hence the conversion.
        return [new SkillRowParameter(Enemy.PlayerId, [Enemy.RelativelyRow2Absolute(row)])];
    }
}

public sealed class Skill46(Card owner) : MarkSkill(owner)
{
    /// <summary>
    /// Overriding replaces the check in MarkSkill, so CanBeMark has to be repeated here.
    /// </summary>
    protected override bool CanTarget(Card card) => card.CanBeMark && card.Skill.Cfg.UseTime == UseTimeDesc.SelfRound;

    protected override void Apply(Card target) => new Disarm(Owner, [target], 1).Attach();
}

public sealed class Skill55(Card owner) : MarkSkill(owner)
{
    protected override bool CanTarget(Card card) => card.CanBeMark && card.IsGuard;

    protected override void Apply(Card target) => new Imprisonment(Owner, [target], 1).Attach();
}

public sealed class Skill57(Card owner) : PositionSkill(owner)
{
    protected override Fighter Side => Enemy;

    /// <summary>
    /// The buff is attached to the position itself, not to a card that may stand on it.
    /// </summary>
    protected override void Apply(int position) => new LockField(Owner, [Board[position]], 1).Attach();
}

public sealed class Skill67(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => OwnCards;

    protected override void Apply(Card target)
    {
        // One hook is made for each card on the own side at this moment, the target included.
        // Cards that arrive later get none from this use.
        foreach (var card in OwnCards) new HurtHook(Owner, card, [target], Buff.Endless, Heal).Attach();
    }

    static void Heal(ITriggerAttachable attacher)
    {
        // An attacher can also be something other than a card, which is ignored. The increase
        // isn't capped at the configured health.
        if (attacher is Card card) card.Health++;
    }
}

public sealed class Skill68(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => OwnCards;

    protected override void Apply(Card target)
    {
        foreach (var card in OwnCards)
        {
            // The target is skipped so that it isn't paired with itself: with four own cards,
            // three buffs are attached, all to the target.
            if (card != target) new HurtTransfer(Owner, [target], Buff.Endless, card).Attach();
        }
    }
}
