/*
 * Plays skills and buffs on the board as awaitable steps, so the caller can hold back the next
 * event until the effects are through. An active or passive skill is first reduced to a list of
 * target positions, then PlaySkill runs caption, caster, bolts and targets in turn. Buff events
 * find their positions through Attachers, start all of them at once and await one shared waiter.
 * Positions are looked up when the event plays, so cards that have gone by then drop out.
 */
using NetMsg.CardBattle;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Skills;

namespace Kelvarin.Game;

// Skills and buffs: an effect on the card that acts, then one on each target.
partial class BoardRenderer
{
    [Stored] SkillCaption _caption;
    [Stored] SkillBolts _bolts;

    /// <summary>Shown where a card returns to its owner's hand.</summary>
    [Stored] SkillEffect _recallEffect = new();

    /// <summary>Clears the text of the last skill away, so that it isn't read as that of the next.</summary>
    public void HideCaption() => _caption.FadeOut();

    public CoroutineTask HandleRendering(RenderUseSkill use)
    {
        // Puts out the skill glow before anything is awaited, so the skill can't be opened again
        // from the board while it plays.
        this[use.Position].Card?.CanUseSkill = false;
        List<FieldRenderer> targets = [];
        foreach (var parameter in use.Parameters)
        {
            // Card targets lose their empty positions here, while field targets keep them, so an
            // effect can also land on a position without a card.
            if (parameter is SkillCardParameter cards) targets.AddRange(WithCards(cards.Cards));
            else if (parameter is SkillFieldParameter fields) targets.AddRange(fields.Fields.Select(position => this[position]));
        }
        return PlaySkill(this[use.Position], use.Cfg, targets);
    }

    public CoroutineTask HandleRendering(RenderTriggerPassiveSkill trigger) =>
        PlaySkill(this[trigger.Position], trigger.Skill.Cfg, WithCards(trigger.TargetPositions));

    /// <summary>
    /// Each stage is awaited before the next. If the caster has left the board only its own
    /// animation is skipped: caption, bolts and target effects still play.
    /// </summary>
    async CoroutineTask PlaySkill(FieldRenderer source, CardSkillCfg skill, List<FieldRenderer> targets)
    {
        var card = Agent.Host.Tables.Cards[skill.Id]!;
        _caption.Display(card.Name, ColorOf(card.Property), skill.Describe);
        if (source.Card is { } view)
        {
            view.Animate("Cast");
            await view.EffectRenderer.WaitPlayEffect(skill.ReleaseEffect, card.Property);
        }
        await _bolts.Fly(source, targets, ColorOf(card.Property), _battleRenderer.Tempo);
        await PlayOnAll(targets, skill.ApplySkillEffect, card.Property);
    }

    public async CoroutineTask HandleRendering(RenderBuffAttach attach)
    {
        var buff = attach.Buff;
        if (this[attach.Position].Card is { } releaser)
            await releaser.EffectRenderer.WaitPlayEffect(buff.Cfg.ReleaseEffect, releaser.Cfg.Property);
        var fields = Attachers(buff, attach.AttacherPositions);
        // The handlers below are async void, so this waiter is the only sign that they have
        // finished. Its count must match the number of handlers started, as each signals once.
        var waiter = new AsyncCompletedWaiter(fields.Count);
        foreach (var field in fields)
        {
            // A lock's positions are unfiltered and may be empty, so the position handles it. For
            // other buffs Attachers kept only positions with a card, which is what makes Card!
            // valid.
            if (buff is LockField) field.HandleRendering(attach, waiter);
            else field.Card!.HandleRendering(attach, waiter);
        }
        await waiter;
    }

    public async CoroutineTask HandleRendering(RenderBuffDetach detach)
    {
        var fields = Attachers(detach.Buff, detach.AttacherPositions);
        var waiter = new AsyncCompletedWaiter(fields.Count);
        foreach (var field in fields)
        {
            if (detach.Buff is LockField) field.HandleRendering(detach, waiter);
            else field.Card!.HandleRendering(detach, waiter);
        }
        await waiter;
    }

    public async CoroutineTask HandleRendering(RenderBuffTrigger trigger)
    {
        var (buff, releaser) = (trigger.Buff, trigger.Buff.Releaser.Cfg);
        var fields = Attachers(buff, trigger.AttacherPositions);
        // With no attacher left on the board there is nothing to explain, so the previous caption
        // stays.
        if (fields.Count > 0) _caption.Display(releaser.Name, ColorOf(releaser.Property), buff.Cfg.Describe);
        await PlayOnAll(fields, buff.Cfg.TriggerEffect, releaser.Property);
    }

    /// <summary>Only a lock lies on the position itself, and it stays there when a card is moved onto it.</summary>
    List<FieldRenderer> Attachers(Buff buff, List<int> positions) =>
        buff is LockField ? positions.ConvertAll(position => this[position]) : WithCards(positions);

    List<FieldRenderer> WithCards(List<int> positions) =>
        [.. positions.Select(position => this[position]).Where(field => field.Card is not null)];

    static async CoroutineTask PlayOnAll(List<FieldRenderer> fields, SkillEffect effect, CardProperty element)
    {
        var waiter = new AsyncCompletedWaiter(fields.Count);
        // Plays on the card if there is one, otherwise on the position itself, as for a lock on an
        // empty position.
        foreach (var field in fields) (field.Card?.EffectRenderer ?? field.EffectRenderer).PlayEffect(effect, element, waiter);
        await waiter;
    }

    static Color ColorOf(CardProperty element) => Manager.DragonShareCfg.PropertyTextColor[(int)element];
}
