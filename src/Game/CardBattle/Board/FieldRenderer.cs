using Script.UI.CardBattle.Agents.Contexts;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Game;

/// <summary>One position of the board: the card on it, its highlight, and what a tap on it means.</summary>
public sealed partial class FieldRenderer : Component, IBuffRendererHandler
{
    public enum StateType
    {
        None,

        /// <summary>Offered as a skill's target.</summary>
        Chose,

        /// <summary>Its card can use its skill.</summary>
        Skill,

        /// <summary>The dragged card may be dropped here.</summary>
        DragIn,
    }

    [Stored] public EffectRenderer EffectRenderer;
    [Stored] SceneObject _highLightObj, _hasSkillGlow, _choseAimedAnimObj;

    /// <summary>The part of the skill glow that lies over the card.</summary>
    [Stored] SceneObject _skillBadge;

    /// <summary>Holds the card, between the markers below and above it.</summary>
    [Stored] SceneObject _cardAnchor;

    FieldCardRenderer? _card;

    public int Position { get; private set; }

    /// <summary>The side that it is on.</summary>
    public long PlayerId { get; set; }

    public FieldOperator Operator { get; private set; } = null!;

    public StateType State { get; private set; }

    /// <summary>Setting a card also moves it here; setting null only forgets it.</summary>
    public FieldCardRenderer? Card
    {
        get => _card;
        set
        {
            _card = value;
            if (value is not null)
            {
                value.Object.SetParent(_cardAnchor);
                value.RectTransform.AnchoredPosition = default;
                value.Field = this;
            }
            RefreshSkillGlow();
        }
    }

    public void Initialize(int position)
    {
        Position = position;
        ShowNone();
        Operator = Get<FieldOperator>()!;
        Operator.Initialize(this);
        EffectRenderer.PlayerId = PlayerId;
    }

    public void ChangeState(StateType state)
    {
        State = state;
        _highLightObj.IsActive = state == StateType.DragIn;
        _hasSkillGlow.IsActive = _skillBadge.IsActive = state == StateType.Skill;
        _choseAimedAnimObj.IsActive = state == StateType.Chose;
    }

    public void ShowCanUseSkill(bool show) => ChangeState(show ? StateType.Skill : StateType.None);

    public void ShowCanChose(bool show) => ChangeState(show ? StateType.Chose : StateType.None);

    /// <summary>A guard that was only hovered over keeps its glow.</summary>
    public void ShowCanDragIn(bool show)
    {
        if (show) ChangeState(StateType.DragIn);
        else ShowCanUseSkill(_card is { CanUseSkill: true });
    }

    public void ShowNone() => ChangeState(StateType.None);

    /// <summary>Follows the card's skill, unless the player is aiming or dropping here: events keep playing meanwhile.</summary>
    public void RefreshSkillGlow()
    {
        if (State is StateType.None or StateType.Skill) ShowCanUseSkill(_card is { CanUseSkill: true });
    }

    /// <summary>Brings back a glow that was hidden while targets were chosen.</summary>
    public void TriggerSkillGlowCheck()
    {
        ShowNone();
        if (_card is null) return;
        _card.CanUseSkill |= CardBattleManager.Current.BattleRenderer.UseSkillOperator.HideRecord.Contains(_card);
    }

    public void OnClick()
    {
        var manager = CardBattleManager.Current;
        if (State == StateType.Skill) manager.BattleRenderer.UseSkillOperator.Display(_card!);
        else if (State != StateType.Chose) return;
        else if (CardBattleManager.Agent.IsMarkCardSkill() && _card is { Buffs.Count: > 0 }) FlyTip.Refuse(manager.StrCfg.RepeatMarkHint);
        else CardBattleManager.Agent.Handle(new ClickField(Position));
    }

    public async void HandleRendering(RenderBuffAttach attach, AsyncCompletedWaiter waiter)
    {
        var (cfg, element) = (attach.Buff.Cfg, attach.Buff.Releaser.Cfg.Property);
        attach.Buff.Renderer(this, true);
        await EffectRenderer.WaitPlayEffect(cfg.ApplyEffect, element);
        await EffectRenderer.WaitPlayEffect(cfg.StateEffect, element);
        waiter.Signal();
    }

    public async void HandleRendering(RenderBuffDetach detach, AsyncCompletedWaiter waiter)
    {
        detach.Buff.Renderer(this, false);
        await EffectRenderer.WaitPlayEffect(detach.Buff.Cfg.UnApplyEffect, detach.Buff.Releaser.Cfg.Property);
        EffectRenderer.ClearEffect(detach.Buff.Cfg.StateEffect);
        waiter.Signal();
    }

    public void RendererBuff(LockField buff, bool attach) => Operator.CanPlayCard = !attach;
}
