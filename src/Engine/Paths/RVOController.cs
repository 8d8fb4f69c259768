using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// An agent of local avoidance. A <see cref="PathSteer"/> on its object uses it by itself. Without one the others make way for it as it
/// moves, as for a player.
/// </summary>
public sealed partial class RVOController : Component, IDrawsGizmos
{
    Vector2 _lastPosition;
    int _steeredFrame = -1;

    [Stored] public float Radius { get; set; } = 0.4f;

    /// <summary>From the object's position to the middle of its circle.</summary>
    [Stored] public Vector2 Center { get; set; }

    /// <summary>Stands still, and the others go round it.</summary>
    [Stored] public bool Locked { get; set; }

    /// <summary>Counts as locked while it wants to go nowhere; otherwise others can push it aside.</summary>
    [Stored] public bool LockWhenNotMoving { get; set; }

    /// <summary>How many seconds ahead it avoids other agents.</summary>
    [Stored] public float AgentTimeHorizon { get; set; } = 1;

    /// <summary>How many seconds ahead it avoids walls; see <see cref="RVONavmesh"/>.</summary>
    [Stored] public float ObstacleTimeHorizon { get; set; } = 0.25f;

    /// <summary>It looks at this many of the nearest agents, at most 16.</summary>
    [Stored] public int MaxNeighbours { get; set; } = 8;

    /// <summary>A mask: the avoidance layers that it belongs to.</summary>
    [Stored] public int Layer { get; set; } = 1;

    /// <summary>A mask: the avoidance layers that it makes way for.</summary>
    [Stored] public int CollidesWith { get; set; } = -1;

    /// <summary>From 0 to 1. Of two agents, the one with the lower priority gives way more.</summary>
    [Stored] public float Priority { get; set; } = 0.5f;

    internal Vector2 Position { get; private set; }
    internal Vector2 Velocity { get; private set; }
    internal Vector2 DesiredVelocity { get; private set; }
    internal float MaxSpeed { get; private set; }

    /// <summary>The simulator's answer; null while nothing is in the way.</summary>
    internal Vector2? AvoidingVelocity { get; set; }

    /// <summary>It is being steered and not locked, so it takes its share of avoiding.</summary>
    internal bool CanGiveWay { get; private set; }

    bool IsLocked => Locked || (LockWhenNotMoving && DesiredVelocity == default);

    /// <summary>Call it in every frame: tells what the agent wants, and returns the velocity that keeps it clear of the others.</summary>
    public Vector2 Steer(Vector2 desiredVelocity, Vector2 currentVelocity, float maxSpeed)
    {
        (DesiredVelocity, Velocity, MaxSpeed) = (desiredVelocity, currentVelocity, maxSpeed);
        _steeredFrame = World.Clock.Frame;
        if (IsLocked) return default;
        return World.Part<Navigation>().Simulator is null ? desiredVelocity : AvoidingVelocity ?? desiredVelocity;
    }

    public void DrawGizmos(Gizmos gizmos)
    {
        gizmos.Color = new(1, 0.7f, 0.33f);
        gizmos.Circle(Transform.Position + new Vector3(Center, 0), Radius);
    }

    protected override void OnEnable()
    {
        (_lastPosition, Velocity, AvoidingVelocity) = (Transform.Position.AsVector2() + Center, default, null);
        World.Part<Navigation>().Agents.Add(this);
    }

    protected override void OnDisable() => World.Part<Navigation>().Agents.Remove(this);

    /// <summary>Takes the state that a step of the simulation works with.</summary>
    internal void Observe(float secondsSinceLastStep)
    {
        Position = Transform.Position.AsVector2() + Center;
        bool isSteered = _steeredFrame >= World.Clock.Frame - 1;
        CanGiveWay = isSteered && !IsLocked;
        if (!isSteered) Velocity = (Position - _lastPosition) / secondsSinceLastStep;
        _lastPosition = Position;
    }
}

/// <summary>While one is enabled, avoiding agents treat the blocked nodes of the <see cref="PathGraph"/> as walls.</summary>
public sealed class RVONavmesh : Component
{
    protected override void OnEnable() => World.Part<Navigation>().WallSources++;
    protected override void OnDisable() => World.Part<Navigation>().WallSources--;
}
