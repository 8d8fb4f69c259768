namespace Kelvarin.Game.Fight;

/// <summary>A shot of one of the fighters. It returns to its pool when it hits, is shot down or has flown too far.</summary>
public abstract class ProjectileActor : Component, IRecyclable
{
    const float ExplosionSeconds = 1;

    /// <summary>Where the flight began.</summary>
    public Vector3 StartingPoint { get; private set; }

    /// <summary>Who has shot it.</summary>
    public FightActor FightActor { get; private set; } = null!;

    public bool IsInFlight { get; private set; }

    protected FreeUsedList<SceneObject> Explosions { get; private set; } = null!;

    protected bool HasFlownOut => Vector3.Distance(StartingPoint, Transform.Position) >= FightActor.AttackMaxDistance;

    public virtual void Recycle()
    {
        IsInFlight = false;
        Object.IsActive = false;
    }

    public virtual void Dispose() => Object.Destroy();

    /// <summary>Bursts and returns to its pool.</summary>
    public new void Destroy()
    {
        var explosion = Explosions.Alloc();
        explosion.Transform.Position = Transform.Position;
        explosion.IsActive = true;
        PlaySound(explosion);
        this.AddTimer(ExplosionSeconds, () => Explosions.Free(explosion));
        Free();
    }

    /// <summary>Returns to its pool without a trace.</summary>
    public abstract void Free();

    protected void SetUp(FightActor owner, FreeUsedList<SceneObject> explosions, string name)
    {
        (FightActor, Explosions, Object.Name) = (owner, explosions, name);
        Object.IsActive = false;
    }

    /// <summary>Places it in front of a fighter, pointing away from it.</summary>
    public void SetPosition(FightActor fighter)
    {
        var way = fighter.Transform.Forward * Loader.Fight.FightCfg.MonsterLanchOffset;
        Transform.Position = fighter.Transform.Position + way;
        Point(way);
    }

    /// <summary>Begins a flight from its owner.</summary>
    protected void Launch()
    {
        SetPosition(FightActor);
        StartingPoint = Transform.Position;
        IsInFlight = true;
        Object.IsActive = true;
        PlaySound(Object);
    }

    protected void Move(Vector3 direction, float speed)
    {
        Transform.Position += direction * (speed * World.Clock.Delta);
        Point(direction);
    }

    static void PlaySound(SceneObject effect)
    {
        if (effect.Get<AudioSource>() is { Clip: { } clip } source) source.PlayEffect(clip);
    }

    /// <summary>Its tip is its upper end.</summary>
    void Point(Vector3 direction) => Transform.Rotation = Angles.FromTo(Vector3.UnitY, direction);
}
