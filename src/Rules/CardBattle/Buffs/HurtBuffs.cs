using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>Adds its value to the health of each attacher, again and again.</summary>
public sealed class BloodModifier(Card releaser, List<ITriggerAttachable> attachers, int duration, int value)
    : Buff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.BloodModifier)
{
    public int Value { get; } = value;

    public override void Trigger()
    {
        base.Trigger();
        // Each may die of it, and take others with it.
        var attachers = Attachers.ToArray();
        for (int i = attachers.Length - 1; i >= 0; i--)
        {
            if (attachers[i] is Card card && Attachers.Contains(card)) card.Health += Value;
        }
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>Takes the deduction off every hurt that reaches the threshold.</summary>
public sealed class DamageDeduction(Card releaser, List<ITriggerAttachable> attachers, int duration, int threshold, int deduction)
    : Buff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.DamageDeduction)
{
    public int Threshold { get; } = threshold;
    public int Deduction { get; } = deduction;

    public override void Trigger()
    {
        var hurt = Server.HurtContext;
        if (!hurt.IgnorePassive && hurt.Damage >= Threshold) hurt.Damage = Math.Max(0, hurt.Damage - Deduction);
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>Calls an action for its attachers when the card that holds it is hurt.</summary>
public sealed class HurtHook(
    Card releaser, ITriggerAttachable holder, List<ITriggerAttachable> attachers, int duration, Action<ITriggerAttachable> onHurt)
    : Buff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.HurtHook, holder)
{
    public override void Trigger()
    {
        base.Trigger();
        foreach (var attacher in Attachers.ToArray()) onHurt(attacher);
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>The attachers take the hurt in place of the card that holds the buff.</summary>
public sealed class HurtTransfer(Card releaser, List<ITriggerAttachable> attachers, int duration, ITriggerAttachable? holder = null)
    : Buff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.HurtTransfer, holder)
{
    public override void Trigger()
    {
        var hurt = Server.HurtContext;
        // Two cards that protect each other would pass the damage back and forth forever.
        if (hurt.IsTransferring) return;
        base.Trigger();
        hurt.IsTransferring = true;
        var (source, damage) = hurt.Copy();
        bool isStrike = hurt.IsStrike;
        foreach (var attacher in Attachers.ToArray())
        {
            if (attacher is not Card card) continue;
            if (isStrike)
            {
                card.BeAttack();
            }
            else
            {
                hurt.Set(source, damage, ignorePassive: false);
                card.BeHurt();
            }
        }
        hurt.Set(source, 0, ignorePassive: false, isStrike);
        hurt.IsTransferring = false;
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}
