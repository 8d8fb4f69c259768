using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// What <see cref="Body2D"/> and <see cref="Body3D"/> share. The body writes its transform; when other code moves the transform, a dynamic
/// body jumps there and a kinematic one travels there during the next step. Values that aren't finite are ignored.
/// </summary>
public abstract partial class PhysicsBody : Component
{
    /// <summary>Radians a second.</summary>
    const float MaxSpin = 100;

    PhysicsPart? _physics;

    // The poses after the last two steps, the one that the transform had when it was last seen, and the one that the solver has.
    Pose _previous, _current, _shown, _simulated;
    Vector3 _velocity, _spin, _acceleration;
    Vector3? _targetPosition;
    Quaternion? _targetRotation;
    int _transformVersion;
    bool _isNew, _isTeleporting, _isBetweenSteps, _isMassInvalid;

    private protected PhysicsBody() { }

    /// <summary>The share of its velocity that it loses in a second, roughly.</summary>
    [Stored] public float Drag { get; set => field = value > 0 ? value : 0; }

    [Stored] public float AngularDrag { get; set => field = value > 0 ? value : 0; } = 0.05f;

    [Stored]
    public float Mass
    {
        get;
        set
        {
            if (!float.IsFinite(value)) return;
            field = Math.Clamp(value, 1e-4f, 1e6f);
            InvalidateMass();
        }
    } = 1;

    /// <summary>Short for all rotations in <see cref="Constraints"/>.</summary>
    [Stored] public bool FreezeRotation { get; set => ChangeMotion(ref field, value); }

    [Stored] public BodyConstraints Constraints { get; set => ChangeMotion(ref field, value); }
    [Stored] public BodyInterpolation Interpolation { get; set; } = BodyInterpolation.Interpolate;
    [Stored] public CollisionDetection CollisionDetectionMode { get; set; } = CollisionDetection.Continuous;

    internal List<Collider> Colliders { get; } = [];
    internal virtual bool IsSimulated => true;

    /// <summary>Changing it stops the body.</summary>
    internal BodyType Motion
    {
        get;
        private protected set
        {
            if (field == value) return;
            field = value;
            Stop();
            InvalidateMass();
            if (IsRunning) Collider.InvalidateBelow(Object);
        }
    }

    /// <summary>The velocity with which it entered this step, including the way to a target.</summary>
    internal Vector3 StepVelocity { get; private set; }

    internal Vector3 StepSpin { get; private set; }
    internal Pose SimulatedPose => _simulated;

    private protected BodyConstraints Frozen => FreezeRotation ? Constraints | BodyConstraints.Rotation : Constraints;

    /// <summary>True in a step in which it heads for the target of a move.</summary>
    private protected bool HasTarget => _targetPosition is not null;

    private protected Vector3 LinearVelocity
    {
        get => _velocity;
        set => _velocity = Pose.IsValid(value) && Motion != BodyType.Static ? value : _velocity;
    }

    /// <summary>Radians a second about the world axes.</summary>
    private protected Vector3 Spin
    {
        get => _spin;
        set => _spin = Pose.IsValid(value) && Motion != BodyType.Static ? Limited(value, MaxSpin) : _spin;
    }

    private protected Pose CurrentPose
    {
        get
        {
            if (!IsRunning) return Pose.Of(Transform);
            ReadTransform();
            return _current;
        }
        set
        {
            if (!Pose.IsValid(value.Position) || !Pose.IsValid(value.Rotation)) return;
            _previous = _current = value with { Rotation = Quaternion.Normalize(value.Rotation) };
            _targetPosition = null;
            _targetRotation = null;
            _isTeleporting = true;
            Show(_current);
            _physics?.MarkStale();
        }
    }

    private protected abstract PhysicsPart FindPhysics();
    private protected abstract void AddToSolver();
    private protected abstract void RemoveFromSolver();

    /// <summary>Puts the solver's body at <see cref="SimulatedPose"/>.</summary>
    private protected abstract void PlaceInSolver();

    /// <summary>Hands the body type, the constraints and the mass to the solver.</summary>
    private protected abstract void ApplyMass();

    /// <summary>Hands <see cref="StepVelocity"/> and <see cref="StepSpin"/> to the solver.</summary>
    private protected abstract void ApplyVelocity(float seconds);

    private protected abstract (Pose Pose, Vector3 Velocity, Vector3 Spin) ReadSolver();

    internal void MoveTo(Vector3 position) => _targetPosition = Pose.IsValid(position) ? position : _targetPosition;

    private protected void TurnTo(Quaternion rotation) =>
        _targetRotation = Pose.IsValid(rotation) ? Quaternion.Normalize(rotation) : _targetRotation;

    private protected void Push(Vector3 force, ForceMode mode)
    {
        if (Motion != BodyType.Dynamic || !Pose.IsValid(force)) return;
        if (mode is ForceMode.Force or ForceMode.Impulse) force /= Mass;
        if (mode is ForceMode.Force or ForceMode.Acceleration) _acceleration += force;
        else LinearVelocity += force;
    }

    private protected void ChangeMotion<T>(ref T member, T value)
    {
        member = value;
        InvalidateMass();
    }

    private protected static Vector3 Limited(Vector3 value, float length) =>
        value.LengthSquared() > length * length ? value * (length / value.Length()) : value;

    protected sealed override void OnEnable()
    {
        _physics ??= FindPhysics();
        _physics.Bodies.Add(this);
        _previous = _current = _simulated = new Pose(default, Quaternion.Identity);
        _shown = _current;
        _transformVersion = Transform.Version - 1;
        _isNew = _isTeleporting = true;
        AddToSolver();
        InvalidateMass();
        Collider.InvalidateBelow(Object);
    }

    protected sealed override void OnDisable()
    {
        while (Colliders.Count > 0) Colliders[^1].Detach();
        _physics!.Bodies.Remove(this);
        RemoveFromSolver();
        Stop();
    }

    internal void InvalidateMass()
    {
        _isMassInvalid = true;
        _physics?.MarkStale();
    }

    internal void Sync()
    {
        ReadTransform();
        // A new body is usually put in its place after it was created, and must not sweep up what lies on the way there.
        bool travels = Motion == BodyType.Kinematic && !_isNew && IsSimulated;
        if (!_isTeleporting && (travels || _simulated == _current)) return;
        _isTeleporting = false;
        _simulated = _current;
        PlaceInSolver();
    }

    internal void SyncMass()
    {
        if (!_isMassInvalid) return;
        ApplyMass();
        _isMassInvalid = false;
    }

    internal void BeginStep(float seconds)
    {
        _previous = _current;
        StepVelocity = StepSpin = default;
        if (!IsSimulated || Motion == BodyType.Static) return;
        if (Motion == BodyType.Dynamic)
        {
            LinearVelocity = (_velocity + _acceleration * seconds) / (1 + Drag * seconds);
            _spin /= 1 + AngularDrag * seconds;
        }
        _velocity = Free(_velocity, Frozen);
        _spin = Free(_spin, (BodyConstraints)((int)Frozen >> 3));

        var target = new Pose(_targetPosition ?? _current.Position, _targetRotation ?? _current.Rotation);
        StepVelocity = _velocity + (target.Position - _simulated.Position) / seconds;
        StepSpin = _spin + _simulated.TurnTo(target) / seconds;
        if (Motion == BodyType.Kinematic) Accept(new Pose(target.Position + _velocity * seconds, target.Turned(_spin * seconds)));
        ApplyVelocity(seconds);
    }

    internal void FinishStep()
    {
        if (IsSimulated && Motion != BodyType.Static) TakeResult();
        if (_current != _previous) Show(_current);
        _isNew = false;
        _acceleration = default;
        _targetPosition = null;
        _targetRotation = null;
    }

    internal void Interpolate(float fraction)
    {
        ReadTransform();
        if (Interpolation == BodyInterpolation.None || _previous == _current) return;
        if (Interpolation == BodyInterpolation.Extrapolate) fraction++;
        var position = _previous.Position + (_current.Position - _previous.Position) * fraction;
        Show(new Pose(position, _previous.Turned(_previous.TurnTo(_current) * fraction)));
        _isBetweenSteps = true;
    }

    /// <summary>Fixed-step code that moves a body relative to its transform would otherwise lose the lag at every step.</summary>
    internal void EndInterpolation()
    {
        if (!_isBetweenSteps) return;
        ReadTransform();
        Show(_current);
        _isBetweenSteps = false;
    }

    void TakeResult()
    {
        var (solved, velocity, spin) = ReadSolver();
        if (Motion == BodyType.Dynamic)
        {
            var pose = solved with { Position = _current.Position + Free(solved.Position - _current.Position, Frozen) };
            // The speed that served to reach a target is not kept.
            if (_targetPosition is null) LinearVelocity = Free(velocity, Frozen);
            if (_targetRotation is null) Spin = spin;
            Accept(pose);
        }
        _simulated = _current;
        bool solverAgrees = Vector3.Distance(solved.Position, _current.Position) < 1e-3f && solved.TurnTo(_current).Length() < 1e-3f;
        if (!solverAgrees) PlaceInSolver();
    }

    void Accept(in Pose pose)
    {
        if (Pose.IsValid(pose.Position) && Pose.IsValid(pose.Rotation)) _current = pose;
        else Stop();
    }

    void Stop()
    {
        _velocity = _spin = _acceleration = default;
        _targetPosition = null;
        _targetRotation = null;
    }

    /// <summary>Position and rotation are taken over separately, so that turning a figure doesn't disturb its interpolated walk.</summary>
    void ReadTransform()
    {
        if (_transformVersion == Transform.Version) return;
        var pose = Pose.Of(Transform);
        _transformVersion = Transform.Version;
        if (!Pose.IsValid(pose.Position) || !Pose.IsValid(pose.Rotation))
        {
            Show(_current);
            return;
        }
        if (pose.Position != _shown.Position)
        {
            _previous = _previous with { Position = pose.Position };
            _current = _current with { Position = pose.Position };
        }
        if (pose.Rotation != _shown.Rotation)
        {
            _current = _current with { Rotation = Quaternion.Normalize(pose.Rotation) };
            _previous = _previous with { Rotation = _current.Rotation };
        }
        _shown = pose;
    }

    void Show(in Pose pose)
    {
        if (pose.Position != Transform.Position) Transform.Position = pose.Position;
        if (pose.Rotation != Transform.Rotation) Transform.Rotation = pose.Rotation;
        _shown = Pose.Of(Transform);
        _transformVersion = Transform.Version;
    }

    static Vector3 Free(Vector3 value, BodyConstraints frozen) => new(
        (frozen & BodyConstraints.PositionX) != 0 ? 0 : value.X,
        (frozen & BodyConstraints.PositionY) != 0 ? 0 : value.Y,
        (frozen & BodyConstraints.PositionZ) != 0 ? 0 : value.Z);
}
