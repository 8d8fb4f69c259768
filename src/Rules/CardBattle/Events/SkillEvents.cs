/*
 * Reports skill use and the life of buffs to renderers, with positions noted as numbers when the
 * event is made.
 */
using Kelvarin.Rules;
using NetMsg.CardBattle;
using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;

namespace Script.UI.CardBattle.Renderers;

public sealed record RenderUseSkill(int Position, CardSkillCfg Cfg, List<SkillParameter> Parameters) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

public sealed record RenderTriggerPassiveSkill(PassiveSkill Skill, int Position, List<Card> Targets, List<int> TargetPositions)
    : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>A buff is laid on its attachers by the card on the position.</summary>
public sealed record RenderBuffAttach(Buff Buff, int Position, List<int> AttacherPositions) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>
/// The buff may be a copy made for one attacher, so it need not be the instance that was announced
/// at attaching.
/// </summary>
public sealed record RenderBuffDetach(Buff Buff, List<int> AttacherPositions) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}

/// <summary>
/// Buff.Trigger sends it before the kind's own effect; DamageDeduction doesn't call that base
/// method and so sends none.
/// </summary>
public sealed record RenderBuffTrigger(Buff Buff, List<int> AttacherPositions) : IRenderable
{
    public void Rendering(IRenderer renderer) => renderer.HandleRendering(this);
}
