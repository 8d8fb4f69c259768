using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum PathType
{
    Curved,
    Straight,
}

/// <summary>
/// Moves its object from its current position through waypoints: anchored positions for a rect transform, otherwise local ones.
/// </summary>
public sealed partial class TweenPath : TweenComponent
{
    [Stored] public Vector3[] Waypoints = [];
    [Stored] public PathType PathType;
    [Stored] public bool IsClosedPath;

    protected override Tween Make() => Object.Rect is { } rect
        ? rect.MoveAlong(Waypoints, Duration, PathType == PathType.Curved, IsClosedPath)
        : Transform.MoveLocalAlong(Waypoints, Duration, PathType == PathType.Curved, IsClosedPath);
}
