/*
 * Passes the blast range to the tree and decides by DetType which moment sends "Blast": the
 * contact, or dying, which Ammunition triggers once the duration is over.
 */
namespace Script.UI.BabelTowers;

/// <summary>Sends its tree "Blast" on contact or at the end of its life, as its row says.</summary>
[StoredName("TowerExplosive")]
public sealed partial class Explosive : Ammunition, IContactBegin
{
    BabelExplosiveActorCfg Cfg => (BabelExplosiveActorCfg)ActorCfg;

    public float ExplosionRange => Cfg.ExplosionRange * (Addition.RangeAdd + 1);

    public override void Initlialize(Vector2 flyDir, BabelAmmunitionActorCfg cfg, Weapon shooter)
    {
        base.Initlialize(flyDir, cfg, shooter);
        // Needs the base call first, which sets both Cfg and Addition.
        Tree?.SetVariable("ExplosionRange", ExplosionRange);
    }

    public void OnContactBegin(Contact contact)
    {
        if (!IsAlive) return;
        // Halts a timed one too, though its blast waits for OnDying.
        Halt();
        if (Cfg.DetType == BabelExplosiveActorCfg.DetonateType.Contact) SendEvent("Blast");
    }

    protected override void OnDying()
    {
        base.OnDying();
        if (Cfg.DetType == BabelExplosiveActorCfg.DetonateType.Timing) SendEvent("Blast");
    }
}
