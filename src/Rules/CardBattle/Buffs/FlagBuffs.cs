/*
 * Turns a ban into a boolean on a card, its skill or a position, set when the buff attaches and
 * cleared when it detaches. FlagBuff runs the common Buff steps first, then hands each attacher to
 * Forbid, where a subclass writes its single flag.
 */
using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>A buff that forbids something while it is attached. With two on one card, the first to end lifts the ban.</summary>
public abstract class FlagBuff(Card releaser, List<ITriggerAttachable> attachers, int duration, Kelvarin.Rules.CardBuffCfg cfg)
    : Buff(releaser, attachers, duration, cfg)
{
    /// <summary>
    /// Without a shared caller the base gives each attacher a copy and calls no Attach on it, so
    /// this loop over the original's list sets the flags.
    /// </summary>
    public override void Attach()
    {
        base.Attach();
        foreach (var attacher in Attachers) Forbid(attacher, true);
    }

    /// <summary>
    /// A copy keeps its own type but lists one attacher: with cards A and B disarmed, the end of
    /// A's copy frees A alone.
    /// </summary>
    public override void Detach()
    {
        base.Detach();
        foreach (var attacher in Attachers) Forbid(attacher, false);
    }

    /// <summary>
    /// An attacher may be a card or a position, so an implementation skips the kind it has no flag
    /// for.
    /// </summary>
    protected abstract void Forbid(ITriggerAttachable attacher, bool forbidden);
}

/// <summary>The card makes no attacks.</summary>
public sealed class Disarm(Card releaser, List<ITriggerAttachable> attachers, int duration)
    : FlagBuff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.Disarm)
{
    protected override void Forbid(ITriggerAttachable attacher, bool forbidden)
    {
        if (attacher is Card card) card.CanAttack = !forbidden;
    }

    /// <summary>
    /// The overload is chosen by the static type of this, so the base class can't make the call for
    /// its subclasses.
    /// </summary>
    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>No guard can relieve the card.</summary>
public sealed class Imprisonment(Card releaser, List<ITriggerAttachable> attachers, int duration)
    : FlagBuff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.Imprisonment)
{
    protected override void Forbid(ITriggerAttachable attacher, bool forbidden)
    {
        if (attacher is Card card) card.CanReplace = !forbidden;
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>The position takes no card.</summary>
public sealed class LockField(Card releaser, List<ITriggerAttachable> attachers, int duration)
    : FlagBuff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.LockField)
{
    protected override void Forbid(ITriggerAttachable attacher, bool forbidden)
    {
        if (attacher is Field field) field.CanPlayCard = !forbidden;
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>The card's skill neither acts nor can be used.</summary>
public sealed class Silent(Card releaser, List<ITriggerAttachable> attachers, int duration)
    : FlagBuff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.Silent)
{
    /// <summary>
    /// Stores the value as it comes, while the other kinds store its opposite.
    /// </summary>
    protected override void Forbid(ITriggerAttachable attacher, bool forbidden)
    {
        if (attacher is Card card) card.Skill.IsSilent = forbidden;
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}
