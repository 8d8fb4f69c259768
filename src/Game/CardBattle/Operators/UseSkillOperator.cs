using Script.UI.CardBattle.Servers.Battlefields;
using Script.UI.CardBattle.Servers.Skills;
using static Kelvarin.Rules.CardSkillCfg;

namespace Kelvarin.Game;

/// <summary>Shows a card whose active skill is ready and asks whether to use it.</summary>
public sealed partial class UseSkillOperator : Operator
{
    [Stored] ExhibitCardRenderer _exhibitCard;
    [Stored] Button _cancel, _confirm;
    [Stored] Label _hintText, _cancelText;

    /// <summary>Cards that entered while another skill was being offered or aimed. An entry skill is offered only once.</summary>
    readonly Queue<FieldCardRenderer> _waiting = [];
    Card? _card;

    /// <summary>The cards whose skill glow is switched off while targets are chosen.</summary>
    public List<FieldCardRenderer> HideRecord { get; } = [];

    protected override void OnCreate()
    {
        _cancel.Clicked.Add(Decline);
        _confirm.Clicked.Add(Select);
    }

    /// <summary>Does nothing if the rules, which run ahead of the screen, no longer allow this card's skill.</summary>
    public void Display(FieldCardRenderer fieldCard)
    {
        if (_card is not null || Manager.BattleRenderer.SkillSelectOprator.IsSelecting)
        {
            _waiting.Enqueue(fieldCard);
            return;
        }
        if (!CardBattleManager.Seat!.IsPlayerAreViewTarget() || fieldCard.Field is not { } field) return;
        if (Agent.Server.Board[field.Position].Card is not { } card || card.SkinId != fieldCard.SkinId || !CanUse(card)) return;
        // The player may be dragging the next card already.
        foreach (var handCard in Manager.BattleRenderer.ViewTarget.Hands) handCard.Get<HandCardOperator>()!.ForceClose();
        _card = card;
        Object.IsActive = true;
        _exhibitCard.Display(fieldCard.SkinId, fieldCard, true);
        _hintText.Text = IsEntrySkill(card) ? Manager.StrCfg.BattleEntrySkillHint : Manager.StrCfg.BattleTurnSkillHint;
        _cancelText.Text = CancelTextOf(card);
    }

    /// <summary>Starts the choice of targets.</summary>
    public void Select()
    {
        if (_card is not { } card || !CanUse(card))
        {
            Decline();
            return;
        }
        HideSkillGlow();
        Close();
        Agent.UseSkill(card);
    }

    /// <summary>Offers the skill of the next card that had to wait, if any.</summary>
    public void DisplayNext()
    {
        while (_card is null && _waiting.TryDequeue(out var fieldCard)) Display(fieldCard);
    }

    public override void ForceClose()
    {
        _waiting.Clear();
        Close();
    }

    /// <summary>Whether the rules would take the use of this card's skill now.</summary>
    public static bool CanUse(Card card) => IsViewersTurn && card.Field.Card == card && card.Skill is ActiveSkill { CanUse: true };

    /// <summary>Whether the card's skill can only be used now, when the card has just been played.</summary>
    public static bool IsEntrySkill(Card card) => card.Skill.Cfg.TriggerTime == TriggerTimeType.WhenEnter;

    /// <summary>The label of a button that doesn't use the card's skill after all.</summary>
    public static string CancelTextOf(Card card) => IsEntrySkill(card) ? Manager.StrCfg.BattleGiveUpSkill : Manager.StrCfg.Cancel;

    void Decline()
    {
        Close();
        DisplayNext();
    }

    void Close()
    {
        Object.IsActive = false;
        _card = null;
    }

    void HideSkillGlow()
    {
        HideRecord.Clear();
        foreach (var field in Manager.BattleRenderer.BoardRenderer)
        {
            if (field.PlayerId != Agent.ViewTargetId || field.Card is not { CanUseSkill: true } card) continue;
            HideRecord.Add(card);
            card.CanUseSkill = false;
        }
    }
}
