using System.Numerics;
using nkast.Aether.Physics2D.Dynamics;

namespace Kelvarin.Engine;

/// <summary>A pose in the XY plane; the angle is in radians, counter-clockwise.</summary>
readonly record struct Frame2D(Vector2 Position, float Angle)
{
    public bool IsValid => Pose.IsValid(Position) && float.IsFinite(Angle);
    public Matrix3x2 ToWorld => Rotation(Angle) with { Translation = Position };
    public Matrix3x2 FromWorld => Matrix3x2.CreateTranslation(-Position) * Rotation(-Angle);

    /// <summary>
    /// The angle is that of the up axis, so a figure that faces left by a half turn about y counts as mirrored, not as turned.
    /// </summary>
    public static Frame2D Of(in Pose pose)
    {
        var up = Vector3.Transform(Vector3.UnitY, pose.Rotation);
        return new Frame2D(pose.Position.AsVector2(), MathF.Atan2(-up.X, up.Y));
    }

    /// <summary>Teleports a body of the solver here and wakes it and whatever rests on it.</summary>
    public void Place(Body body)
    {
        var position = Position.ToSolver();
        body.SetTransformIgnoreContacts(ref position, Angle);
        body.Awake = true;
        for (var edge = body.ContactList; edge is not null; edge = edge.Next) edge.Other.Awake = true;
    }

    /// <summary>Matrix3x2.CreateRotation snaps to right angles, which would make a slowly turning collider change its placement.</summary>
    static Matrix3x2 Rotation(float angle)
    {
        var (sin, cos) = MathF.SinCos(angle);
        return new Matrix3x2(cos, sin, -sin, cos, 0, 0);
    }
}
