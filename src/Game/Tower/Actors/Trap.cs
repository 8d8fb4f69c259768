namespace Script.UI.BabelTowers;

/// <summary>
/// Hurts whatever stands in it between two calls of its clip: in every frame if its row says <c>Continuous</c>, otherwise once a
/// thrust, however many frames that takes.
/// </summary>
[StoredName("TowerTrap")]
public sealed partial class Trap : Actor, IContactBegin, IContactEnd
{
    readonly List<IBeAttackedable> _objs = [], _victims = [], _hitByThrust = [];
    BabelTrapActorCfg _cfg = null!;
    bool _isThrusting;

    public override BabelActorCfg ActorCfg => _cfg;

    public void Initlialize(BabelTrapActorCfg cfg)
    {
        _cfg = cfg;
        OnInitlialize();
    }

    [ClipCall]
    public void BeginTrigger()
    {
        _isThrusting = true;
        _hitByThrust.Clear();
    }

    [ClipCall]
    public void EndTrigger() => _isThrusting = false;

    /// <param name="ratio">The frame's seconds. The damage doesn't depend on it.</param>
    public void Trigger(float ratio)
    {
        // A hit may take its victim out of the trap.
        _victims.Clear();
        _victims.AddRange(_objs);
        foreach (var victim in _victims)
        {
            if (_hitByThrust.Contains(victim)) continue;
            if (!_cfg.Continuous) _hitByThrust.Add(victim);
            float damage = victim is Monster ? _cfg.NpcDamage : _cfg.PlayerDamage;
            victim.BeAttacked(new AttackInfo(damage, _cfg.DrawBack, Position - victim.Object.Transform.Position.AsVector2()));
        }
    }

    public void OnContactBegin(Contact contact)
    {
        if (contact.Other.Get<IBeAttackedable>() is { } victim) _objs.Add(victim);
    }

    public void OnContactEnd(Contact contact)
    {
        if (contact.Other.Get<IBeAttackedable>() is { } victim) _objs.Remove(victim);
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Object.Classify("Trap");
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (_isThrusting && World.Clock.Delta > 0) Trigger(World.Clock.Delta);
    }

    protected override void OnDisable() => EndTrigger();
}
