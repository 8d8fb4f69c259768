using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum PathType
{
    Curved,
    Straight,

    /// <summary>Each stretch follows its two <see cref="TweenPath.ControlPoints"/>.</summary>
    Bezier,
}

/// <summary>Moves its object from its current position through waypoints.</summary>
public sealed partial class TweenPath : TweenComponent, IContentValidator
{
    /// <summary>Anchored positions for a rect transform, otherwise local ones.</summary>
    [Stored] public Vector3[] Waypoints = [];
    [Stored] public PathType PathType;

    /// <summary>One pair of handles for each waypoint, and for a closed path another for the way back.</summary>
    [Stored] public ControlPoint[] ControlPoints = [];

    [Stored] public bool IsClosedPath;

    /// <summary>Off: the waypoints are positions in the world.</summary>
    [Stored] public bool IsLocal = true;

    /// <summary>Moves the body on the same object through world positions, so that walls stop it.</summary>
    [Stored] public bool TweenRigidbody;

    /// <summary>How the object turns on the way; without it, it keeps its rotation.</summary>
    [Stored] public PathFacing? Facing;

    public IEnumerable<string> Validate()
    {
        int stretches = Waypoints.Length + (IsClosedPath ? 1 : 0);
        if (PathType == PathType.Bezier && ControlPoints.Length != stretches)
            yield return $"has {ControlPoints.Length} pairs of control points for {stretches} stretches: write one pair for each";
        if (TweenRigidbody && Get<PhysicsBody>() is null) yield return "has no body on its object: add one, or remove TweenRigidbody";
    }

    protected override Tween Make()
    {
        var plan = new PathPlan(Waypoints, PathType != PathType.Straight, IsClosedPath)
        {
            ControlPoints = PathType == PathType.Bezier ? ControlPoints : [],
            Facing = Facing,
        };
        if (TweenRigidbody && Get<PhysicsBody>() is { } body) return PathTweens.MoveAlong(body, plan, Duration);
        if (!IsLocal) return PathTweens.MoveWorldAlong(Transform, plan, Duration);
        return Object.Rect is { } rect ? PathTweens.MoveAlong(rect, plan, Duration) : PathTweens.MoveLocalAlong(Transform, plan, Duration);
    }
}
