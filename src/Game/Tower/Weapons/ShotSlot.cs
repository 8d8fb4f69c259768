namespace Script.UI.BabelTowers;

/// <summary>A muzzle of a weapon. Several at different angles fire a spread, and with delays a burst.</summary>
public sealed partial class ShotSlot : Component
{
    public enum DirectionType
    {
        /// <summary>Along the slot's x axis.</summary>
        Parallel,

        /// <summary>From the weapon through the slot.</summary>
        Vector,
    }

    [Stored] public float CheckDistance;
    [Stored] public DirectionType Direction;

    /// <summary>Degrees about the slot's z axis.</summary>
    [Stored] public float Angle;

    /// <summary>Seconds from the weapon's shot to this slot's.</summary>
    [Stored] public float Delay;

    readonly List<float> _secondsToShots = [];
    Weapon _weapon = null!;

    public void Initlialize(Weapon weapon) => _weapon = weapon;

    public Vector3 GetBaseDirection() => Direction switch
    {
        DirectionType.Parallel => Transform.Right,
        DirectionType.Vector => Vector3.Normalize(Transform.Position - _weapon.Transform.Position),
        _ => throw new InvalidOperationException("impossible"),
    };

    public Vector3 GetDirection() =>
        Vector3.Transform(GetBaseDirection(), Quaternion.CreateFromAxisAngle(Transform.Forward, float.DegreesToRadians(Angle)));

    /// <summary>Whether the way is free for <see cref="CheckDistance"/>, or the first thing in it can be hit.</summary>
    public bool CheckCanUse(Vector3 direction) =>
        !World.Part<Physics2D>().Raycast(Transform.Position.AsVector2(), direction.AsVector2(), CheckDistance, out var hit)
        || hit.Collider.Object.Tag is "Monster" or "Player" or "Obstacle";

    public void Shot()
    {
        if (Delay > 0) _secondsToShots.Add(Delay);
        else ImplShot();
    }

    /// <summary>Places the ammunition.</summary>
    public void ImplShot()
    {
        var tower = BabelTower.Current;
        var cfg = (BabelAmmunitionActorCfg)tower.ActorCfgs[_weapon.Cfg.AmmoId];
        var ammo = tower.GetActorObject(cfg.Prefab).Get<Ammunition>()!;
        var direction = GetDirection().AsVector2();
        ammo.Object.SetParent(ammo is Laser ? Object : _weapon.RoomInfo!.Room.ActorAnchor.Object);
        ammo.Object.Layer = Layers.Named(_weapon.IsPlayerHolding ? "PlayerBullet" : "MonsterBullet");
        ammo.Transform.Rotation = direction.ToRotation();
        ammo.Position = Transform.Position.AsVector2();
        ammo.Initlialize(direction, cfg, _weapon);
        ammo.Object.IsActive = true;
    }

    /// <summary>The rest of a volley would otherwise come without a warning when the player returns to the room.</summary>
    protected override void OnDisable() => _secondsToShots.Clear();

    internal void Advance(float seconds)
    {
        for (int i = 0; i < _secondsToShots.Count; i++) _secondsToShots[i] -= seconds;
        while (_secondsToShots is [<= 0, ..])
        {
            _secondsToShots.RemoveAt(0);
            ImplShot();
        }
    }

    /// <summary>Forgets delayed shots and recycles the beams that hang on the slot.</summary>
    internal void Cancel()
    {
        _secondsToShots.Clear();
        for (int i = Object.ChildCount - 1; i >= 0; i--) Object.Child(i).Get<Laser>()?.Discard();
    }
}
