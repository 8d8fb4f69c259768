using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;

namespace Kelvarin.Game;

// One handler for each event. Those that hand an event to a fighter's view without completing it leave that to the view.
partial class BattleRenderer
{
    static CardBattleManager Manager => CardBattleManager.Current;

    public void HandleRendering(RenderBegin begin) => _coinAnim.Display(begin.Offensive, () =>
    {
        if (IsOver) return;
        // Not the battle's generator: a draw from that one would break the lockstep.
        string[] tracks = Manager.CardBatCfg.FightAudio;
        AudioManager.Play(AudioChannelType.Background, tracks[World.Random.Next(tracks.Length)], isLoop: true);
        Complete(begin);
    });

    public void HandleRendering(RenderBeginChose begin)
    {
        _deadline = _madeAt + begin.Duration;
        _pickCardOprator.Display(begin);
    }

    public void HandleRendering(RenderChoseCard chose)
    {
        Fighters[chose.PlayerId].HandleRendering(chose);
        Complete(chose);
    }

    public void HandleRendering(RenderEndChose end)
    {
        Manager.ReturnButton.Interactable = true;
        CloseControls();
        Complete(end);
    }

    public void HandleRendering(RenderTurnStart start) => CompleteAfter(start, StartTurn(start));

    async CoroutineTask StartTurn(RenderTurnStart start)
    {
        Round = start.Round;
        _deadline = _madeAt + start.Duration;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, Manager.CardBatCfg.RoundBeginAudio);
        await _roundSwitchRenderer.Play(start);
        if (IsOver) return;
        BoardRenderer.HandleRendering(start);
        // Before the hand is refreshed, which then disables the cards that cost too much.
        SetCanOperate(start.PlayerId == Agent.ViewTargetId);
        Fighters[start.PlayerId].HandleRendering(start);
    }

    public void HandleRendering(RenderAutoFight fight)
    {
        Tempo = FightTempo.Of(_renderActionQueue.Select(next => next.Event));
        SetCanOperate(false);
        CloseControls();
        BoardRenderer.HandleRendering(fight);
        Fighters[fight.PlayerId].HandleRendering(fight);
        Complete(fight);
    }

    public void HandleRendering(RenderAutoFightFinished finished)
    {
        Tempo = 1;
        Agent.Handle(new FightFinished());
        Complete(finished);
    }

    public void HandleRendering(RenderGameOver over)
    {
        SetCanOperate(false);
        CloseControls();
        BoardRenderer.HandleRendering(over);
        Manager.OnGameOver();
        _seat.HandleRendering(over);
    }

    public void HandleRendering(RenderDrawCard draw) => Fighters[draw.PlayerId].HandleRendering(draw);
    public void HandleRendering(RenderUnLockedStaminaModify modify) => Fighters[modify.PlayerId].HandleRendering(modify);
    public void HandleRendering(RenderStaminaModify modify) => Fighters[modify.PlayerId].HandleRendering(modify);
    public void HandleRendering(RenderPropertyModify modify) => Fighters[modify.BeHurtable.Fighter.PlayerId].HandleRendering(modify);
    public void HandleRendering(RenderCrystalResonance resonance) => Fighters[resonance.PlayerId].HandleRendering(resonance);

    public void HandleRendering(RenderSendEmoji emoji)
    {
        FighterRenderer sender = emoji.SendEmoji.PlayerId == Agent.ViewTargetId ? _viewTarget : _enemy;
        sender.HandleRendering(emoji);
    }

    public void HandleRendering(RenderReCallFromField recall)
    {
        BoardRenderer.HandleRendering(recall);
        Complete(recall);
    }

    public void HandleRendering(RenderMoveCard move)
    {
        BoardRenderer.HandleRendering(move);
        Complete(move);
    }

    public void HandleRendering(RenderAttack attack) => CompleteAfter(attack, BoardRenderer.HandleRendering(attack));
    public void HandleRendering(RenderPlayCard play) => CompleteAfter(play, BoardRenderer.HandleRendering(play));
    public void HandleRendering(RenderCardDeath death) => CompleteAfter(death, BoardRenderer.HandleRendering(death));
    public void HandleRendering(RenderBuffAttach attach) => CompleteAfter(attach, BoardRenderer.HandleRendering(attach));
    public void HandleRendering(RenderBuffDetach detach) => CompleteAfter(detach, BoardRenderer.HandleRendering(detach));
    public void HandleRendering(RenderBuffTrigger trigger) => CompleteAfter(trigger, BoardRenderer.HandleRendering(trigger));
    public void HandleRendering(RenderUseSkill use) => CompleteAfter(use, BoardRenderer.HandleRendering(use));
    public void HandleRendering(RenderTriggerPassiveSkill trigger) => CompleteAfter(trigger, BoardRenderer.HandleRendering(trigger));

    public void HandleRendering(RenderAppointCardEnter appoint) => Ignore(appoint);
    public void HandleRendering(RenderAppointCardEnterDone done) => Ignore(done);
    public void HandleRendering(RenderAppointSkillTarget appoint) => Ignore(appoint);
    public void HandleRendering(RenderAppointSkillTargetDone done) => Ignore(done);
    public void HandleRendering(RenderForceEndTurn force) => Ignore(force);
    public void HandleRendering(RenderForceEndTurnDone done) => Ignore(done);

    async void CompleteAfter(IRenderable renderable, CoroutineTask animation)
    {
        await animation;
        Complete(renderable);
    }

    /// <summary>For the events of filters that no battle uses.</summary>
    void Ignore(IRenderable renderable)
    {
        Log.Error($"{renderable.GetType().Name} has no presentation");
        Complete(renderable);
    }
}
