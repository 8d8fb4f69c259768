/*
 * Gathers a skill's targets from clicks, then sends the skill as one operation. Each click reaches
 * the seat's selector first, and the one that completes the selection marks the filter done. Agent
 * then pops it and calls Done.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Agents.Contexts;

/// <summary>While a skill is being aimed only clicks pass, and what ends a fight or the battle.</summary>
public class UseSkillContext(Agent agent, Card card) : AgentContext(agent)
{
    public Card Card { get; } = card;

    public override void Begin()
    {
        PassOperation = false;
        Agent.SkillSelector?.Display(Card);
    }

    public override void Handle(ClickField operation)
    {
        Agent.SkillSelector?.OnFieldSelect(operation.FieldId);
        PassClick();
    }

    public override void Handle(ClickRow operation)
    {
        Agent.SkillSelector?.OnRowSelect(operation.Row);
        PassClick();
    }

    public override void Handle(ClickColumn operation)
    {
        Agent.SkillSelector?.OnColumnSelect(operation.Column);
        PassClick();
    }

    public override void Handle(GameOver operation) => Pass();

    public override void Handle(FightFinished operation) => Pass();

    public override void Done()
    {
        // Dispatch goes past the filters, so one left beneath cannot hold the skill back.
        if (Agent.SkillSelector is { } selector)
            Agent.Dispatch(new UseSkill(Agent.ViewTargetId, Card.Field.Position, selector.Parameters));
    }

    /// <summary>
    /// Without a selector the pattern is false, so clicks pass but never finish the filter.
    /// </summary>
    void PassClick() => Pass(isDone: Agent.SkillSelector is { IsComplete: true });
}
