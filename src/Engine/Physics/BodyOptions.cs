namespace Kelvarin.Engine;

public enum BodyType
{
    /// <summary>Moved by its velocity, gravity, forces and collisions.</summary>
    Dynamic,

    /// <summary>Moved only by code. It pushes dynamic bodies aside and nothing stops it.</summary>
    Kinematic,

    /// <summary>Stays where it is put.</summary>
    Static,
}

/// <summary>The world axes along and about which a body can't move.</summary>
[Flags]
public enum BodyConstraints
{
    None = 0,
    PositionX = 1,
    PositionY = 2,
    PositionZ = 4,
    RotationX = 8,
    RotationY = 16,
    RotationZ = 32,
    Position = PositionX | PositionY | PositionZ,
    Rotation = RotationX | RotationY | RotationZ,
    All = Position | Rotation,
}

/// <summary>What a body's transform shows between two steps.</summary>
public enum BodyInterpolation
{
    /// <summary>The pose of the last step, which stutters when frames and steps differ in length.</summary>
    None,

    /// <summary>A blend of the last two steps: smooth, and up to one step late.</summary>
    Interpolate,

    /// <summary>The last step's motion continued: smooth and on time, but it overshoots at a collision.</summary>
    Extrapolate,
}

public enum CollisionDetection
{
    /// <summary>Cheaper, but a fast body can pass through others (in 2D only through dynamic ones).</summary>
    Discrete,
    Continuous,
}

public enum ForceMode
{
    /// <summary>Acts throughout the next step.</summary>
    Force,

    /// <summary>Like <see cref="Force"/>, whatever the mass.</summary>
    Acceleration,

    /// <summary>Changes the velocity at once, by the impulse divided by the mass.</summary>
    Impulse,

    /// <summary>Like <see cref="Impulse"/>, whatever the mass.</summary>
    VelocityChange,
}

public enum SleepMode
{
    NeverSleep,
    StartAwake,

    /// <summary>Stays put, even under gravity, until something touches or moves it.</summary>
    StartAsleep,
}
