using Kelvarin.Rules;
using Script.UI.CardBattle.Renderers;
using Script.UI.CardBattle.Servers.Battlefields;
using static Kelvarin.Rules.CardSkillCfg;

namespace Script.UI.CardBattle.Servers.Skills;

/// <summary>Applies a buff to the view that it lies on. Most kinds show only their effects and need no method.</summary>
public interface IBuffRendererHandler
{
    void RendererBuff(BloodModifier buff, bool attach) { }
    void RendererBuff(DamageDeduction buff, bool attach) { }
    void RendererBuff(DeadthLink buff, bool attach) { }
    void RendererBuff(DeathTrigger buff, bool attach) { }
    void RendererBuff(Disarm buff, bool attach) { }
    void RendererBuff(HurtHook buff, bool attach) { }
    void RendererBuff(HurtTransfer buff, bool attach) { }
    void RendererBuff(Imprisonment buff, bool attach) { }
    void RendererBuff(LockField buff, bool attach) { }
    void RendererBuff(Silent buff, bool attach) { }
}

/// <summary>
/// An effect that a card lays on cards or positions. Its trigger time says who holds it: the battle, the releaser's fighter,
/// or each attacher a copy of its own. Only what cards and positions hold is counted down, at the releaser's turn starts.
/// </summary>
public abstract class Buff : ITriggerable
{
    /// <summary>A duration that no battle outlasts.</summary>
    public const int Endless = int.MaxValue;

    readonly long _releasePlayerId;
    readonly ITriggerAttachable? _holder;
    int _duration;

    protected Buff(Card releaser, List<ITriggerAttachable> attachers, int duration, CardBuffCfg cfg, ITriggerAttachable? holder = null)
    {
        Releaser = releaser;
        Attachers = attachers;
        Cfg = cfg;
        _releasePlayerId = releaser.Fighter.PlayerId;
        _duration = duration;
        _holder = holder;
    }

    public CardBuffCfg Cfg { get; }

    public Card Releaser { get; }

    public ITriggerAttachable? Caller { get; private set; }

    public List<ITriggerAttachable> Attachers { get; private set; }

    public TriggerTimeType TriggerTime => Cfg.TriggerTime;

    protected Server Server => Releaser.Fighter.Server;

    /// <summary>Calls the method of the buff's own kind.</summary>
    public abstract void Renderer(IBuffRendererHandler handler, bool attach);

    public virtual void Attach()
    {
        if (Server.IsWatched) Server.Render(new RenderBuffAttach(this, Releaser.Field.Position, Positions(Attachers)));
        Caller = GetBuffCaller();
        if (Caller is null)
        {
            foreach (var attacher in Attachers) attacher.AddTrigger(Copy(attacher));
            return;
        }
        Caller.AddTrigger(this);
        foreach (var attacher in Attachers) ((IBuffAttachable)attacher).AddBuff(this);
    }

    public virtual void Detach()
    {
        if (Caller is null) return;
        if (Server.IsWatched) Server.Render(new RenderBuffDetach(this, Positions(Attachers)));
        Caller.RemoveTrigger(this);
        Caller = null;
        if (Skill.SharedCaller(TriggerTime, Releaser) is null) return;
        foreach (var attacher in Attachers) ((IBuffAttachable)attacher).RemoveBuff(this);
    }

    /// <summary>One attacher leaves the board; with the last one the buff ends.</summary>
    internal void RemoveAttacher(ITriggerAttachable attacher)
    {
        Attachers.Remove(attacher);
        if (Server.IsWatched) Server.Render(new RenderBuffDetach(Copy(attacher), Positions([attacher])));
        if (Attachers.Count == 0) Detach();
    }

    public virtual void Trigger()
    {
        if (Server.IsWatched) Server.Render(new RenderBuffTrigger(this, Positions(Attachers)));
    }

    internal void CalcDuration(long playerId)
    {
        if (playerId != _releasePlayerId || _duration <= 0 || --_duration > 0) return;
        if (TriggerTime == TriggerTimeType.WhenDurationEnd) Trigger();
        Detach();
    }

    ITriggerAttachable? GetBuffCaller() => _holder ?? Skill.SharedCaller(TriggerTime, Releaser);

    Buff Copy(ITriggerAttachable attacher)
    {
        var copy = (Buff)MemberwiseClone();
        copy.Caller = attacher;
        copy.Attachers = [attacher];
        return copy;
    }

    static List<int> Positions(List<ITriggerAttachable> attachers) =>
        attachers.ConvertAll(a => a is Card card ? card.Field.Position : ((Field)a).Position);

    internal void AddTo(ref StateHash hash)
    {
        hash.Add((int)TriggerTime << 8 | Releaser.Field.Position);
        hash.Add(_duration);
        foreach (var attacher in Attachers) hash.Add(attacher is Card card ? card.Field.Position : ((Field)attacher).Position);
    }
}
