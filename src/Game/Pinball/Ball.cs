namespace Kelvarin.Game.Pinball;

/// <summary>
/// A ball. Its body is locked to the table's plane. Dialogs and holes may hold it at the same time, each on its own account.
/// </summary>
public sealed partial class Ball : Component, IRecyclable
{
    public const float NormalRadius = 0.5f;

    /// <summary>The mesh with its shadow and trail.</summary>
    [Stored] SceneObject _look;
    [Stored] TrailRenderer _trail;

    readonly List<(object Holder, bool Shows)> _holders = [];
    AudioSource _audioSrc = null!;
    Vector3 _velocityCache;

    public Body3D Body { get; private set; } = null!;
    public SphereCollider Collider { get; private set; } = null!;

    public bool IsFrozen => _holders.Count > 0;
    public bool IsShown => _look.IsActive;
    public Vector3 Position => Body.Position;

    /// <summary>In world units; a boss's skill changes it.</summary>
    public float Radius => Collider.Radius * Transform.LocalScale.X;

    /// <summary>While the ball is frozen, this is the velocity with which it will go on.</summary>
    public Vector3 Velocity
    {
        get => IsFrozen ? _velocityCache : Body.Velocity;
        set
        {
            if (IsFrozen) _velocityCache = value with { Y = 0 };
            else Body.Velocity = value with { Y = 0 };
        }
    }

    /// <summary>The ball on the other side of a contact, or null.</summary>
    public static Ball? Of(Contact contact) => contact.Other.Get<Ball>().Live();

    protected override void OnCreate() => (Body, Collider, _audioSrc) = (Get<Body3D>()!, Get<SphereCollider>()!, Get<AudioSource>()!);

    // The body may spin; its shadow must not.
    protected override void OnLateFrame() => _look.Transform.Rotation = Quaternion.Identity;

    public Ball OnSpawn(SoundClip clip)
    {
        Object.Name = nameof(Ball);
        _audioSrc.PlayEffect(clip);
        return this;
    }

    /// <summary>Teleports the ball.</summary>
    public void BlinkTo(Vector3 position)
    {
        if (Vector3.Distance(position, Position) > 2) _trail.Clear();
        Body.Position = position with { Y = NormalRadius };
    }

    public void Kill() => Manager.Instance?.FreeBall(this);

    /// <summary>Stops the ball and switches its collider off, until every holder has called <see cref="Thaw"/>.</summary>
    public void Freeze(object holder, bool show)
    {
        _velocityCache = Velocity;
        Forget(holder);
        _holders.Add((holder, show));
        ApplyHolders();
    }

    public void Thaw(object holder)
    {
        if (!Forget(holder)) return;
        ApplyHolders();
        Velocity = _velocityCache;
    }

    public void Recycle()
    {
        while (Get<IPinballBuff>() is { } buff) buff.UnApply();
        _holders.Clear();
        ApplyHolders();
        Object.IsActive = false;
    }

    public void Dispose() => Object.Destroy();

    bool Forget(object holder) => _holders.Remove((holder, true)) || _holders.Remove((holder, false));

    void ApplyHolders()
    {
        Body.IsKinematic = IsFrozen;
        Collider.IsEnabled = !IsFrozen;
        _look.IsActive = _holders.TrueForAll(static hold => hold.Shows);
    }
}
