/*
 * Recalls a card, moves the owner or makes a card attack, once ActiveSkill.Use has accepted the
 * choice. The work itself is left to the field, the board or the card, so these skills mainly
 * decide which targets are allowed and which the computer prefers.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

// Skills that move a card or make it act.

public sealed class Skill14(Card owner) : CardTargetSkill(owner)
{
    protected override CardSequence Candidates => OwnCards;

    protected override void Apply(Card target) => target.Field.ReCallCard();

    protected override CardGroup PreferredTargets() => OwnCards.Where(c => !c.IsGuard);
}

public sealed class Skill34(Card owner) : PositionSkill(owner)
{
    protected override Fighter Side => Fighter;

    /// <summary>
    /// The pick is the destination; the card that moves is Owner.
    /// </summary>
    protected override void Apply(int position) => Board.MoveCard(Owner.Field.Position, position);

    /// <summary>The front row before the back row.</summary>
    public override List<SkillParameter>? GetAIParameters()
    {
        for (int row = 0; row < Board.FighterRowNum; row++)
        {
            List<int> free = [];
            foreach (int position in Board.GetFighterRowPositions(Fighter, Camp.Self, row))
            {
                if (Board[position].Card is null) free.Add(position);
            }
            // Returns at the first row with a free position, so a later row is looked at only when
            // the earlier ones are full.
            if (free.Count > 0) return [new SkillFieldParameter(Fighter.PlayerId, [free[Server.Agent.Choices.Range(0, free.Count)]])];
        }
        return null;
    }
}

public sealed class Skill51(Card owner) : CardTargetSkill(owner)
{
    protected override bool CanTarget(Card card) => card.Attack == 1;

    protected override void Apply(Card target) => target.DoAttack();
}
