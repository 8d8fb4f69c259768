using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers;
using Script.UI.CardBattle.Servers.Skills;
using static Kelvarin.Rules.CardSkillCfg;

namespace Kelvarin.Game;

/// <summary>A card on the board, with the attack, health and marks that the screen has reached.</summary>
public sealed partial class FieldCardRenderer : CardRenderer, ICardModifiableValueSource, IBuffRendererHandler
{
    const float ChangeRise = 70, ChangeTime = 1;

    readonly ActionAwaiter _actionAwaiter = new();

    [Stored] public EffectRenderer EffectRenderer;
    [Stored] Image _cardTypeImage;
    [Stored] SceneObject _sleepAnimObj, _replaceAnimObj;
    [Stored] Label _hurtNum;

    /// <summary>Rise from the numbers to show a change other than a loss of health.</summary>
    [Stored] Label _attackChange, _healthChange;
    [Stored] Color _loweredColor = Color.White, _raisedColor = Color.White;

    bool _isSilent, _canUseSkill;

    public Animator Fieldcardani => Get<Animator>()!;

    public int HealthValue { get; private set; }
    public int AttackValue { get; private set; }

    /// <summary>Whether a guard from the hand may take its place.</summary>
    public bool CanReplace { get; private set; }

    /// <summary>Its buffs that have a lasting effect. One that was attached several times is listed as often, but shown once.</summary>
    public List<CardBuffCfg> Buffs { get; } = [];

    /// <summary>The position that it lies on, or lay on last.</summary>
    public FieldRenderer Field { get; internal set; } = null!;

    /// <summary>Whether its position glows and opens the skill when tapped.</summary>
    public bool CanUseSkill
    {
        get => _canUseSkill && !_isSilent;
        set
        {
            _canUseSkill = value;
            Field.RefreshSkillGlow();
        }
    }

    static CardBattleManager Manager => CardBattleManager.Current;

    public override void Display(int skinId, ICardModifiableValueSource? source)
    {
        base.Display(skinId, source);
        (AttackValue, HealthValue) = ((source ?? Cfg).AttackValue, (source ?? Cfg).HealthValue);
        var copied = source as FieldCardRenderer;
        _attackNum.Color = copied?._attackNum.Color ?? Color.White;
        _hpNum.Color = copied?._hpNum.Color ?? Color.White;
        Buffs.Clear();
        _isSilent = _canUseSkill = false;
        CanReplace = Cfg.Type == CardType.Guard;
        _cardTypeImage.Sprite = Helper.getCfg<CardBattleCfg>(AssetRoot).CardTypes[(int)Cfg.Type].LoadSprite(AssetRoot);
    }

    public override Sprite GetBackground() => SkinCfg.BoardIcon.LoadSprite(AssetRoot);

    /// <summary>Puts the card on a position, without an entrance.</summary>
    public void Place(FieldRenderer field, int skinId, ICardModifiableValueSource? source)
    {
        Display(skinId, source);
        field.Card = this;
        EffectRenderer.PlayerId = field.PlayerId;
    }

    /// <summary>Plays a clip of the card, at the tempo of the fight.</summary>
    public void Animate(string trigger)
    {
        Fieldcardani.Speed = Manager.BattleRenderer.Tempo;
        Fieldcardani.SetTrigger(trigger);
    }

    public async CoroutineTask EnterInitialize(FieldRenderer field, int skinId, ICardModifiableValueSource? source)
    {
        Place(field, skinId, source);
        Animate("Enter");
        await EffectRenderer.WaitPlayEffect(Manager.CardBatCfg.AdmissionEffect, Cfg.Property);
        if (Manager.BattleRenderer.Round <= Server.NoAttackRound) ShowSleeping(true);
        CheckActiveSkill(TriggerTimeType.WhenEnter, pop: true);
        CheckActiveSkill(TriggerTimeType.WhenTurnBegin, pop: false);
        CheckActiveSkill(TriggerTimeType.WhenEnterSelfTurn, pop: false);
    }

    public void ShowSleeping(bool show) => _sleepAnimObj.IsActive = show;

    public void ShowReplace(bool show) => _replaceAnimObj.IsActive = show && CanReplace;

    /// <summary>Offers the viewer the card's active skill if this is its time.</summary>
    /// <param name="pop">Opens the skill's panel instead of making the card glow.</param>
    public void CheckActiveSkill(TriggerTimeType timeType, bool pop)
    {
        if (Field.PlayerId != CardBattleManager.Agent.ViewTargetId) return;
        if (SkillCfg.TriggerTime != timeType || SkillCfg.UseType != SkillUseType.ActiveSkill) return;
        if (pop) Manager.BattleRenderer.UseSkillOperator.Display(this);
        else CanUseSkill = true;
    }

    public void HandleRendering(RenderTurnStart start)
    {
        ShowSleeping(false);
        if (start.PlayerId == Field.PlayerId) CheckActiveSkill(TriggerTimeType.WhenEnterSelfTurn, pop: false);
    }

    public async CoroutineTask HandleRendering(RenderPropertyModify modify)
    {
        if (modify.Property == Script.UI.CardBattle.Renderers.PropertyType.Attack)
        {
            AttackValue += modify.Value;
            ShowValue(_attackNum, AttackValue, Cfg.Attack);
            ShowChange(_attackChange, modify.Value);
            return;
        }
        if (modify.Value < 0)
        {
            _hurtNum.Text = modify.Value.ToString();
            Animate("LossBlood");
            await _actionAwaiter;
        }
        else
        {
            ShowChange(_healthChange, modify.Value);
        }
        HealthValue += modify.Value;
        ShowValue(_hpNum, HealthValue, Cfg.Hp);
    }

    [ClipCall]
    public void BloodLossEnd() => _actionAwaiter.Invoke();

    void ShowValue(Label label, int value, int original)
    {
        label.Text = value.ToString();
        label.Color = value < original ? _loweredColor : _raisedColor;
    }

    void ShowChange(Label label, int change)
    {
        var rect = label.Object.Rect!;
        label.Object.KillTweens();
        label.Text = change.ToString("+0;-0");
        label.Color = change < 0 ? _loweredColor : _raisedColor;
        label.Object.IsActive = true;
        rect.AnchoredPosition = rect.AnchoredPosition with { Y = -ChangeRise / 2 };
        rect.MoveYTo(ChangeRise / 2, ChangeTime).Ease(Ease.OutCubic);
        label.FadeTo(0, ChangeTime).Ease(Ease.InQuart).OnComplete(() => label.Object.IsActive = false);
    }

    /// <param name="element">The attacker's element.</param>
    public void BeHurt(CardProperty element, AsyncCompletedWaiter waiter)
    {
        Animate("Recoil");
        EffectRenderer.PlayEffect(Manager.CardBatCfg.BeAttackEffect, element, waiter);
    }

    /// <summary>Plays the card's end and takes it off the board.</summary>
    public async CoroutineTask BeDeath()
    {
        CanUseSkill = false;
        Animate("Die");
        await EffectRenderer.WaitPlayEffect(Manager.CardBatCfg.DieEffect, Cfg.Property);
        Remove();
    }

    /// <summary>Takes the view off its position and returns it to the pool.</summary>
    public void Remove()
    {
        if (Field.Card == this) Field.Card = null;
        Manager.CardBoadList.Free(this);
    }

    public async void HandleRendering(RenderBuffAttach attach, AsyncCompletedWaiter waiter)
    {
        var (cfg, element) = (attach.Buff.Cfg, attach.Buff.Releaser.Cfg.Property);
        attach.Buff.Renderer(this, true);
        bool isNew = !Buffs.Contains(cfg);
        if (isNew) await EffectRenderer.WaitPlayEffect(cfg.ApplyEffect, element);
        if (!string.IsNullOrWhiteSpace(cfg.StateEffect.PrefabName)) Buffs.Add(cfg);
        if (isNew) await EffectRenderer.WaitPlayEffect(cfg.StateEffect, element);
        waiter.Signal();
    }

    public async void HandleRendering(RenderBuffDetach detach, AsyncCompletedWaiter waiter)
    {
        var cfg = detach.Buff.Cfg;
        detach.Buff.Renderer(this, false);
        Buffs.Remove(cfg);
        if (!Buffs.Contains(cfg))
        {
            // A dying card is not set free.
            if (HealthValue > 0) await EffectRenderer.WaitPlayEffect(cfg.UnApplyEffect, detach.Buff.Releaser.Cfg.Property);
            EffectRenderer.ClearEffect(cfg.StateEffect);
        }
        waiter.Signal();
    }

    public void RendererBuff(Imprisonment buff, bool attach) => CanReplace = !attach;

    public void RendererBuff(Silent buff, bool attach)
    {
        _isSilent = attach;
        Field.RefreshSkillGlow();
    }

    public override void Recycle()
    {
        EffectRenderer.ClearAll();
        RectTransform.KillTweens();
        Fieldcardani.Rebind();
        Object.IsActive = false;
        Object.SetParent(null);
        _sleepAnimObj.IsActive = _replaceAnimObj.IsActive = false;
        _attackChange.Object.IsActive = _healthChange.Object.IsActive = false;
    }

    public override void Dispose() => Object.Destroy();
}
