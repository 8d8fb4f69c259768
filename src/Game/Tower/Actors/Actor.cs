namespace Script.UI.BabelTowers;

/// <summary>
/// Anything in a room that moves, turns, is hit or returns to the pool. Its life is <see cref="OnInitlialize"/>,
/// <see cref="TriggerDead"/>, the death clip, <see cref="Dead"/> and <see cref="Dispose"/>, each at most once.
/// </summary>
[StoredName("TowerActor")]
public abstract partial class Actor : Component, IDisposable
{
    public const string PropTag = "Prop";

    public enum MoveStateType { Idle, Running }

    public enum OrientationType { Left, Right }

    enum Stage { Pooled, Alive, Dying, Dead }

    static readonly Quaternion _mirrored = new(0, 1, 0, 0);

    /// <summary>Its children are the effects that <see cref="PlayEffect"/> shows.</summary>
    [Stored] Transform? _effectAnchor;

    ActorEffect[] _effects = [];
    AudioSource? _audioSource;
    Stage _stage;
    Vector3 _lastPosition;
    float _health;

    public abstract BabelActorCfg ActorCfg { get; }
    public bool IsAlive => _stage == Stage.Alive;
    public float HealthMax { get; protected set; }

    /// <summary>Never below 0, at which the actor dies.</summary>
    public float Health
    {
        get => _health;
        set
        {
            _health = Math.Max(0, value);
            OnHealthChanged();
            if (_health <= 0) TriggerDead();
        }
    }

    public MoveStateType MoveState { get; protected set; }

    /// <summary>The unit vector of the last movement; it stays when the actor stops.</summary>
    public virtual Vector2 MovingDirection { get; set; } = Vector2.UnitX;
    public virtual Actor? FacingTarget { get; set; }
    public virtual RoomInfo? RoomInfo { get; set; }

    /// <summary>Setting it puts the actor there without counting as a movement.</summary>
    public Vector2 Position
    {
        get => Transform.Position.AsVector2();
        set => _lastPosition = Transform.Position = new Vector3(value, 0);
    }

    /// <summary>Left is half a turn about the vertical axis, which mirrors the sprite.</summary>
    public OrientationType Orientation
    {
        get => Transform.Forward.Z >= 0 ? OrientationType.Right : OrientationType.Left;
        set => Turn(value == OrientationType.Right ? Quaternion.Identity : _mirrored);
    }

    protected static BabelTower Tower => BabelTower.Current;
    protected Animator? Animator { get; private set; }
    protected BehaviourTree? Tree { get; private set; }

    /// <summary>Game time in seconds since the scene was loaded.</summary>
    protected float Now => (float)World.Clock.SceneTime;

    /// <summary>The death clip is playing.</summary>
    protected bool IsDying => _stage == Stage.Dying;

    public float DistanceTo(Actor other) => Vector2.Distance(Position, other.Position);

    /// <summary>Begins a life, also of an actor from the pool.</summary>
    public void OnInitlialize()
    {
        (_stage, MoveState, _lastPosition) = (Stage.Alive, MoveStateType.Idle, Transform.Position);
        Animator?.Rebind();
        SetAnimatorBool(ActorCfg.Animation.Alive, true);
        if (Tree is null) return;
        Tree.SetVariable<SceneObject?>("Player", Tower.Player.Object);
        Tree.IsEnabled = true;
    }

    public void CalcMovingDirection()
    {
        var moved = (Transform.Position - _lastPosition).AsVector2();

        // The solver lets a body that leans on a wall tremble by less than this.
        bool hasMoved = moved.LengthSquared() > 1e-6f;
        if (hasMoved) (MovingDirection, _lastPosition) = (Vector2.Normalize(moved), Transform.Position);
        OnMoveStateChange(hasMoved ? MoveStateType.Running : MoveStateType.Idle);
    }

    public void FixOrientation()
    {
        if (!ActorCfg.CanChangeOrientation) return;
        switch (ActorCfg.Orientation)
        {
            case BabelActorCfg.OrientationType.Movement: FacingMovementDirection(); break;
            case BabelActorCfg.OrientationType.LookAtMovement: LookAtMovementDirection(); break;
            case BabelActorCfg.OrientationType.FacingTarget: FacingActor(FacingTarget); break;
            case BabelActorCfg.OrientationType.LookAtTarget: LookAtActor(FacingTarget); break;
        }
    }

    public void FacingDirection(Vector2 direction) => Orientation = direction.X >= 0 ? OrientationType.Right : OrientationType.Left;

    /// <summary>Points the x axis that way. To the left the actor is mirrored instead of upside down.</summary>
    public void LookAtDirection(Vector2 direction) =>
        Turn(direction.X >= 0 ? direction.ToRotation() : _mirrored * (direction with { X = -direction.X }).ToRotation());

    public void FacingActor(Actor? actor) => FacingDirection(DirectionTo(actor));
    public void LookAtActor(Actor? actor) => LookAtDirection(DirectionTo(actor));
    public void FacingMovementDirection() => FacingDirection(MovingDirection);
    public void LookAtMovementDirection() => LookAtDirection(MovingDirection);

    public void SendEvent(string eventName) => Tree?.SendEvent(eventName);

    /// <summary>Shows an effect for some seconds of game time. An unknown one has completed at once.</summary>
    public ActorEffect PlayEffect(string effect, float duration)
    {
        foreach (var candidate in _effects)
            if (candidate.Object!.Name == effect) return candidate.Show(duration);
        return ActorEffect.None;
    }

    /// <summary>Does nothing without an audio source.</summary>
    [ClipCall(IsOptional = true)]
    public void PlayAudio(string audioName)
    {
        if (_audioSource is not { IsRunning: true } || string.IsNullOrWhiteSpace(audioName)) return;
        _audioSource.Clip = Tower.GetAudioClip(audioName);
        _audioSource.IsMuted = AudioManager.AreEffectsMuted;
        _audioSource.Play();
    }

    /// <summary>Ends the life. The death clip, if there is one, calls <see cref="Dead"/>.</summary>
    public void TriggerDead()
    {
        if (!IsAlive || !ActorCfg.CanBeDestroy) return;
        _stage = Stage.Dying;
        OnDying();
        HideEffects();
        if (ActorCfg.Animation.Alive != "" && Animator is { IsRunning: true }) Animator.SetBool(ActorCfg.Animation.Alive, false);
        else Dead();
    }

    [ClipCall(IsOptional = true)]
    public void Dead()
    {
        if (!IsDying) return;
        _stage = Stage.Dead;
        Tree?.IsEnabled = false;
        OnDead();
        Dispose();
    }

    /// <summary>Returns the actor to the pool, if its row allows that.</summary>
    public void Dispose()
    {
        if (_stage == Stage.Pooled || !ActorCfg.CanRecycle) return;
        _stage = Stage.Pooled;
        OnDispose();
        HideEffects();
        Object.IsActive = false;
        Tower.RecycleActor(ActorCfg.Prefab, Object);
    }

    protected override void OnCreate()
    {
        (Animator, Tree, _audioSource) = (Get<Animator>(), Get<BehaviourTree>(), Get<AudioSource>());

        // A room is inactive while the player is elsewhere, and its actors must go on where they were.
        Animator?.KeepStateOnDisable = true;
        Tree?.StartWhenEnabled = true;
        _effects = [.. _effectAnchor?.Object.Children.Select(child => new ActorEffect(child)) ?? []];
    }

    protected override void OnFrame()
    {
        if (!IsAlive) return;
        foreach (var effect in _effects) effect.Advance(World.Clock.Delta);
        if (ActorCfg.CanMove) CalcMovingDirection();
        FixOrientation();
    }

    protected virtual void OnHealthChanged() { }

    /// <summary>Runs in every frame of an actor that can move, whether the state has changed or not.</summary>
    protected virtual void OnMoveStateChange(MoveStateType type)
    {
        if (type != MoveState) SetAnimatorBool(ActorCfg.Animation.Walk, type == MoveStateType.Running);
        MoveState = type;
    }

    /// <summary>The life has just ended; the tree still answers events.</summary>
    protected virtual void OnDying() { }

    /// <summary>The death clip has ended; the actor is still in its room.</summary>
    protected virtual void OnDead() { }

    /// <summary>The actor is about to return to the pool.</summary>
    protected virtual void OnDispose() { }

    protected void HideEffects()
    {
        foreach (var effect in _effects) effect.Hide();
    }

    Vector2 DirectionTo(Actor? actor) => actor is null ? MovingDirection : actor.Position - Position;

    void SetAnimatorBool(string name, bool value)
    {
        if (name != "") Animator?.SetBool(name, value);
    }

    void Turn(Quaternion rotation)
    {
        if (Transform.Rotation != rotation) Transform.Rotation = rotation;
    }
}
