using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum CloseToDestination
{
    /// <summary>Brakes as soon as the end of the path counts as reached.</summary>
    Stop,
    ContinueToExactDestination,
}

/// <summary>
/// Steers along its path with limited acceleration. With a <see cref="Body2D"/> on its object it changes the body's velocity, so walls
/// stop it and forces push it; with an <see cref="RVOController"/> it makes way for others.
/// </summary>
public sealed partial class PathSteer : PathFollower
{
    [Stored] public float Radius { get; set; } = 0.4f;

    /// <summary>World units a second.</summary>
    [Stored] public float MaxSpeed { get; set; } = 3;

    /// <summary>World units a second, each second. It also decides how fast a knock-back dies down.</summary>
    [Stored] public float MaxAcceleration { get; set; } = 20;

    /// <summary>It slows down over this last stretch of its path.</summary>
    [Stored] public float SlowdownDistance { get; set; } = 0.6f;

    /// <summary>Within this distance of a corner it heads for the next one, as soon as the way there is clear.</summary>
    [Stored] public float PickNextWaypointDist { get; set; } = 1;

    /// <summary>Within this distance the end of the path counts as reached.</summary>
    [Stored] public float EndReachedDistance { get; set; } = 0.2f;

    /// <summary>With rotation enabled: turns first, then speeds up.</summary>
    [Stored] public bool SlowWhenNotFacingTarget { get; set; } = true;

    [Stored] public CloseToDestination WhenCloseToDestination { get; set; }

    /// <summary>Never enters a blocked node, whatever pushes it.</summary>
    [Stored] public bool ConstrainInsideGraph { get; set; }

    protected override bool IsAtEnd => RemainingDistance <= Math.Max(EndReachedDistance, 0.001f);
    protected override float Clearance => Radius;
    protected override bool CanBePushed => true;

    Body2D? Body => Get<Body2D>() is { IsRunning: true } body ? body : null;

    public override void Teleport(Vector2 position)
    {
        base.Teleport(position);
        Body?.Velocity = default;
    }

    protected override void Move(float seconds)
    {
        var body = Body;
        var position = Position;
        var velocity = body?.Velocity ?? Velocity;
        var wanted = WantedVelocity(position, seconds);
        if (Get<RVOController>() is { IsRunning: true } agent) wanted = agent.Steer(wanted, velocity, MaxSpeed);
        if (!float.IsFinite(wanted.X + wanted.Y)) wanted = default;

        var change = wanted - velocity;
        float most = MaxAcceleration > 0 ? MaxAcceleration * seconds : 0;
        velocity = change.Length() > most ? velocity + Vector2.Normalize(change) * most : wanted;
        if (ConstrainInsideGraph && Grid is { } grid)
            velocity = Constrain(grid, position, velocity, body is null ? seconds : Math.Max(seconds, 2 * World.Clock.FixedStep));

        Velocity = velocity;
        if (body is not null) body.Velocity = velocity;
        else if (velocity != default) Position = position + velocity * seconds;
    }

    Vector2 WantedVelocity(Vector2 position, float seconds)
    {
        if (IsStopped || Path.Count == 0) return default;
        while (NextCorner < Path.Count - 1 && CanPassCorner(position)) NextCorner++;
        float remaining = RemainingDistance;
        if (remaining <= EndReachedDistance && WhenCloseToDestination == CloseToDestination.Stop) return default;
        var way = Path[NextCorner] - position;
        float distance = way.Length();
        if (distance < 1e-4f) return default;

        float speed = Math.Max(MaxSpeed, 0);
        if (remaining < SlowdownDistance) speed *= MathF.Sqrt(remaining / SlowdownDistance);
        // Slow enough to brake in time, and never past the corner within one frame, however long that is.
        speed = Math.Min(speed, Math.Min(MathF.Sqrt(2 * Math.Max(MaxAcceleration, 0) * remaining), distance / seconds));
        float facing = TurnTowards(way, seconds);
        if (SlowWhenNotFacingTarget) speed *= Math.Clamp((facing + 0.7f) / 1.5f, 0.15f, 1);
        return way * (speed / distance);
    }

    bool CanPassCorner(Vector2 position)
    {
        float distance = Vector2.Distance(position, Path[NextCorner]);
        if (distance <= Math.Max(Radius / 2, 0.05f)) return true;
        return distance <= PickNextWaypointDist && Grid?.IsClear(position, Path[NextCorner + 1], Radius * 0.75f) != false;
    }

    /// <summary>Slides along blocked nodes; from inside one, it heads for the nearest way out.</summary>
    Vector2 Constrain(PathGrid grid, Vector2 position, Vector2 velocity, float seconds)
    {
        if (!grid.IsWalkable(position))
        {
            if (grid.FindNearest(position, float.PositiveInfinity) is not { } node) return velocity;
            var way = grid.CenterOf(node) - position;
            return Vector2.Normalize(way) * Math.Min(MaxSpeed, way.Length() / seconds);
        }
        var (alongX, alongY) = (velocity with { Y = 0 }, velocity with { X = 0 });
        var (first, second) = Math.Abs(velocity.X) > Math.Abs(velocity.Y) ? (alongX, alongY) : (alongY, alongX);
        foreach (var candidate in (ReadOnlySpan<Vector2>)[velocity, first, second])
            if (grid.IsClear(position, position + candidate * seconds, 0)) return candidate;
        // A long frame would carry it into a wall. A part of the way may be free; if not, it stands.
        return grid.IsClear(position, position + velocity * seconds / 4, 0) ? velocity / 4 : default;
    }
}
