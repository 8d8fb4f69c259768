namespace Script.UI.CardBattle.Renderers;

/// <summary>
/// A change that can be shown. Numbers, positions and lists are those of the moment it was made; cards and buffs are alive and may
/// have changed since.
/// </summary>
public interface IRenderable
{
    void Rendering(IRenderer renderer);
}

/// <summary>Receives a battle's events. Events without an overriding method are ignored.</summary>
public interface IRenderer
{
    void HandleRendering(RenderBegin begin) { }
    void HandleRendering(RenderBeginChose begin) { }
    void HandleRendering(RenderChoseCard chose) { }
    void HandleRendering(RenderEndChose end) { }
    void HandleRendering(RenderTurnStart start) { }
    void HandleRendering(RenderDrawCard draw) { }
    void HandleRendering(RenderUnLockedStaminaModify modify) { }
    void HandleRendering(RenderStaminaModify modify) { }
    void HandleRendering(RenderAutoFight fight) { }
    void HandleRendering(RenderAttack attack) { }
    void HandleRendering(RenderAutoFightFinished finished) { }
    void HandleRendering(RenderReCallFromField recall) { }
    void HandleRendering(RenderPlayCard play) { }
    void HandleRendering(RenderMoveCard move) { }
    void HandleRendering(RenderCardDeath death) { }
    void HandleRendering(RenderBuffAttach attach) { }
    void HandleRendering(RenderBuffDetach detach) { }
    void HandleRendering(RenderBuffTrigger trigger) { }
    void HandleRendering(RenderUseSkill use) { }
    void HandleRendering(RenderTriggerPassiveSkill trigger) { }
    void HandleRendering(RenderPropertyModify modify) { }
    void HandleRendering(RenderCrystalResonance resonance) { }
    void HandleRendering(RenderGameOver over) { }
    void HandleRendering(RenderSendEmoji emoji) { }
    void HandleRendering(RenderAppointCardEnter appoint) { }
    void HandleRendering(RenderAppointCardEnterDone done) { }
    void HandleRendering(RenderAppointSkillTarget appoint) { }
    void HandleRendering(RenderAppointSkillTargetDone done) { }
    void HandleRendering(RenderForceEndTurn force) { }
    void HandleRendering(RenderForceEndTurnDone done) { }
}
