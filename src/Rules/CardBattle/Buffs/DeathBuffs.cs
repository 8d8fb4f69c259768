using Script.UI.CardBattle.Servers.Battlefields;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>Held by the card that released it: when that dies, its attachers die with it. It ends when the card is recalled.</summary>
public sealed class DeadthLink(Card releaser, List<ITriggerAttachable> attachers, int duration)
    : Buff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.DeadthLink, releaser)
{
    public override void Trigger()
    {
        base.Trigger();
        Kill(this, Server.HurtContext);
    }

    internal static void Kill(Buff buff, HurtContext hurt)
    {
        foreach (var attacher in buff.Attachers.ToArray())
        {
            if (attacher is not Card card || !buff.Attachers.Contains(card)) continue;
            hurt.Set(buff.Releaser, card.Health, true);
            card.BeHurt();
        }
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}

/// <summary>Kills its attachers when its time is up.</summary>
public sealed class DeathTrigger(Card releaser, List<ITriggerAttachable> attachers, int duration)
    : Buff(releaser, attachers, duration, releaser.Fighter.Server.Tables.Buffs.DeathTrigger)
{
    public override void Trigger()
    {
        base.Trigger();
        DeadthLink.Kill(this, Server.HurtContext);
    }

    public override void Renderer(IBuffRendererHandler handler, bool attach) => handler.RendererBuff(this, attach);
}
