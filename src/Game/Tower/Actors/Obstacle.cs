namespace Script.UI.BabelTowers;

/// <summary>Cover that breaks after a number of hits, whatever their damage. Its remains stay in the room.</summary>
[StoredName("TowerObstacle")]
public sealed partial class Obstacle : Actor, IBeAttackedable
{
    BabelObstacleActorCfg _cfg = null!;

    public override BabelActorCfg ActorCfg => _cfg;

    public void Initlialize(BabelObstacleActorCfg cfg)
    {
        _cfg = cfg;
        OnInitlialize();
        Health = HealthMax = cfg.Health;
        SetSolid(true);
    }

    public void BeAttacked(AttackInfo info)
    {
        if (!IsAlive || !_cfg.CanBeDestroy) return;
        Animator?.SetTrigger("Hit");
        Health--;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        Object.Classify("Obstacle");
    }

    protected override void OnDying()
    {
        SetSolid(false);
        Tower.Effects.Play("pages", Position);
    }

    void SetSolid(bool isSolid)
    {
        Get<Collider2D>()!.IsEnabled = isSolid;
        Tower.PathFinder.UpdateArea(new Rect(Position.X - 0.5f, Position.Y - 0.5f, 1, 1));
    }
}
