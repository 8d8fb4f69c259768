using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Conversions between quaternions and Euler angles in degrees, and other rotation helpers.</summary>
public static class Angles
{
    const float Degree = MathF.PI / 180;

    public static Quaternion ToRotation(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * Degree, degrees.X * Degree, degrees.Z * Degree);

    /// <summary>Returns Euler angles, each from 0 up to 360.</summary>
    public static Vector3 FromRotation(Quaternion q)
    {
        float sinX = Math.Clamp(2 * (q.W * q.X - q.Y * q.Z), -1, 1);
        float x = MathF.Asin(sinX), y, z;
        if (MathF.Abs(sinX) > 0.99999f)
        {
            // Gimbal lock: y and z rotate about the same axis, so assign all of it to y.
            (y, z) = (MathF.Atan2(2 * (q.W * q.Y - q.X * q.Z), 1 - 2 * (q.Y * q.Y + q.Z * q.Z)), 0);
        }
        else
        {
            y = MathF.Atan2(2 * (q.X * q.Z + q.W * q.Y), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            z = MathF.Atan2(2 * (q.X * q.Y + q.W * q.Z), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new Vector3(Whole(x), Whole(y), Whole(z));

        static float Whole(float radians)
        {
            float degrees = radians / Degree;
            return degrees < -0.0001f ? degrees + 360 : MathF.Max(degrees, 0);
        }
    }

    /// <summary>Returns the angle between two directions, from 0 to 180 degrees; 0 if either has zero length.</summary>
    public static float Between(Vector3 a, Vector3 b) =>
        a == Vector3.Zero || b == Vector3.Zero ? 0 : MathF.Atan2(Vector3.Cross(a, b).Length(), Vector3.Dot(a, b)) / Degree;

    /// <summary>Returns the shortest rotation from one direction to another.</summary>
    public static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        float degrees = Between(from, to);
        if (degrees < 0.001f) return Quaternion.Identity;
        // For opposite directions any perpendicular axis works. This one keeps 2D objects in their plane.
        var axis = degrees < 179.99f ? Vector3.Cross(from, to) : Vector3.Cross(from, Vector3.Cross(Vector3.UnitZ, from));
        return Quaternion.CreateFromAxisAngle(axis == Vector3.Zero ? Vector3.UnitY : Vector3.Normalize(axis), degrees * Degree);
    }

    /// <summary>Rotates <paramref name="from"/> towards <paramref name="to"/> by at most the given number of degrees.</summary>
    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees)
    {
        var delta = Quaternion.Inverse(from) * to;
        float degrees = 2 * MathF.Atan2(new Vector3(delta.X, delta.Y, delta.Z).Length(), MathF.Abs(delta.W)) / Degree;
        return degrees <= maxDegrees ? to : Quaternion.Slerp(from, to, Math.Max(maxDegrees, 0) / degrees);
    }

    /// <summary>The rotation whose forward axis points along <paramref name="direction"/>.</summary>
    public static Quaternion LookRotation(Vector3 direction, Vector3 up)
    {
        var forward = Vector3.Normalize(direction);
        var right = Vector3.Cross(up, forward);
        if (right.LengthSquared() < 1e-8f) right = Vector3.Cross(MathF.Abs(forward.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, forward);
        right = Vector3.Normalize(right);
        var top = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            right.X, right.Y, right.Z, 0,
            top.X, top.Y, top.Z, 0,
            forward.X, forward.Y, forward.Z, 0,
            0, 0, 0, 1));
    }
}
