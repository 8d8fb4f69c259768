/*
 * Pairs each of three appointed or forced moves with a Done event, and every record hands itself
 * to the renderer method for its own type.
 */
using NetMsg.CardBattle;

namespace Script.UI.CardBattle.Renderers;

public sealed record RenderAppointCardEnter(int SkinId, int FieldId) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>
/// Repeats the two values of its counterpart, so a receiver can match the pair by them.
/// </summary>
public sealed record RenderAppointCardEnterDone(int SkinId, int FieldId) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderAppointSkillTarget(SkillParameter Appoint) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderAppointSkillTargetDone(SkillParameter Appoint) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>
/// Carries no player id, and any two instances are equal as records.
/// </summary>
public sealed record RenderForceEndTurn : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderForceEndTurnDone : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}
