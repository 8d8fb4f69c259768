/*
 * Holds a guided player to a requested step. Agent.Push calls Begin, which announces the request
 * and leaves PassOperation false, so an operation is held back unless its handler calls Pass. Once
 * the awaited one has passed, Agent dispatches it, pops the filter and calls Done, which announces
 * completion.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Agents.Contexts;

// Filters for a guided battle: only the requested operation passes.

public class AppointCardEnter(Agent agent, int skinId, int fieldId) : AgentContext(agent)
{
    public int SkinId { get; } = skinId;
    public int FieldId { get; } = fieldId;

    public override void Begin() => Agent.Render(new RenderAppointCardEnter(SkinId, FieldId));

    public override void Handle(PlayCard operation)
    {
        if (operation.SkinId == SkinId && operation.Position == FieldId) Pass(isDone: true);
    }

    public override void Done() => Agent.Render(new RenderAppointCardEnterDone(SkinId, FieldId));
}

public class AppointSkillTarget(Agent agent, Card card, SkillParameter appoint) : UseSkillContext(agent, card)
{
    public SkillParameter Appoint { get; } = appoint;

    public override void Begin() => Agent.Render(new RenderAppointSkillTarget(Appoint));

    public override void Handle(ClickField operation)
    {
        // The position check must come first, since it guards the board lookup. An empty field, or
        // an Appoint that is not a SkillCardParameter, leaves the click held back.
        if (Board.IsPosition(operation.FieldId) && Agent.Server.Board[operation.FieldId].Card is not null
            && Appoint is SkillCardParameter card && card.Cards.Contains(operation.FieldId)) Pass(isDone: true);
    }

    public override void Done() => Agent.Render(new RenderAppointSkillTargetDone(Appoint));
}

public class ForceEndTurn(Agent agent) : AgentContext(agent)
{
    public override void Begin() => Agent.Render(new RenderForceEndTurn());

    public override void Handle(EndTurn operation) => Pass(isDone: true);

    public override void Done() => Agent.Render(new RenderForceEndTurnDone());
}
