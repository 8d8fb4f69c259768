using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum PathOrientation { ToPath, LookAtTransform, LookAtPosition }

public enum PathMode
{
    /// <summary>Turns about z only, as things seen from above do.</summary>
    TopDown2D,

    /// <summary>Turns about z, and mirrors instead of going upside down.</summary>
    SideScroller2D,
    Full3D,
}

[Flags]
public enum RotationAxes { None = 0, X = 1, Y = 2, Z = 4 }

/// <summary>How an object turns while it moves along a path.</summary>
public sealed partial class PathFacing
{
    [Stored] public PathOrientation OrientType;

    /// <summary>What it looks at with <see cref="PathOrientation.LookAtTransform"/>.</summary>
    [Stored] public Transform? LookAtTransform;

    /// <summary>The world position it looks at with <see cref="PathOrientation.LookAtPosition"/>.</summary>
    [Stored] public Vector3 LookAtPosition;

    /// <summary>Looks at the path so far ahead, as a share of its length, instead of straight along it.</summary>
    [Stored] public float LookAhead;

    [Stored] public PathMode PathMode;

    /// <summary>These angles stay as they are.</summary>
    [Stored] public RotationAxes LockRotation;

    /// <summary>The object's own axis that points the way. The default is x in 2D and z in 3D.</summary>
    [Stored] public Vector3? ForwardDirection;

    /// <summary>In 3D, the object's own axis that stays up.</summary>
    [Stored] public Vector3 UpDirection = Vector3.UnitY;

    internal void Turn(Transform transform, WaypointPath path, float distance, bool isInWorld)
    {
        var way = OrientType switch
        {
            PathOrientation.LookAtTransform => (LookAtTransform.Live()?.Position ?? transform.Position) - transform.Position,
            PathOrientation.LookAtPosition => LookAtPosition - transform.Position,
            _ => Ahead(path, distance),
        };
        if (OrientType == PathOrientation.ToPath && !isInWorld && transform.Parent is { } parent)
            way = Vector3.TransformNormal(way, parent.ToWorld);
        if (way.LengthSquared() < 1e-12f) return;

        var rotation = PathMode == PathMode.Full3D
            ? Angles.LookRotation(way, Vector3.UnitY)
                * Quaternion.Inverse(Angles.LookRotation(ForwardDirection ?? Vector3.UnitZ, UpDirection))
            : Flat(way);
        if (LockRotation == RotationAxes.None)
        {
            transform.Rotation = rotation;
            return;
        }
        var kept = transform.LocalAngles;
        transform.Rotation = rotation;
        var angles = transform.LocalAngles;
        for (int i = 0; i < 3; i++)
            if (((int)LockRotation >> i & 1) != 0) angles[i] = kept[i];
        transform.LocalAngles = angles;
    }

    Vector3 Ahead(WaypointPath path, float distance)
    {
        var way = LookAhead > 0 ? path.PointAt(distance + LookAhead * path.Length) - path.PointAt(distance) : default;
        return way.LengthSquared() > 1e-12f ? way : path.DirectionAt(distance);
    }

    Quaternion Flat(Vector3 way)
    {
        var forward = ForwardDirection ?? Vector3.UnitX;
        bool isMirrored = PathMode == PathMode.SideScroller2D && way.X * forward.X < 0;
        if (isMirrored) way.X = -way.X;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, MathF.Atan2(way.Y, way.X) - MathF.Atan2(forward.Y, forward.X));
        return isMirrored ? Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI) * turn : turn;
    }
}
