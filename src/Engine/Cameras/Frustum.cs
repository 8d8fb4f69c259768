using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>The matrices that cameras and projectors share. A zoom is clip units for one world unit, at a distance of 1.</summary>
static class Frustum
{
    public static float ZoomOfSize(float halfHeight) => 1 / Math.Max(halfHeight, 0.0001f);

    public static float ZoomOfAngle(float degrees) => 1 / MathF.Tan(Math.Clamp(degrees, 1, 179) * MathF.PI / 360);

    /// <summary>From the world to the space in front of an eye, whatever its scale.</summary>
    public static Matrix4x4 FromWorld(Transform eye)
    {
        Matrix4x4.Invert(Matrix4x4.CreateFromQuaternion(eye.Rotation) with { Translation = eye.Position }, out var fromWorld);
        return fromWorld;
    }

    /// <param name="shift">Moves the picture of a perspective view, in clip units.</param>
    public static Matrix4x4 Projection(bool orthographic, Vector2 zoom, float near, float far, Vector2 shift = default)
    {
        if (!orthographic) near = Math.Max(near, 0.001f);
        far = Math.Max(far, near + 0.001f);
        float depth = far - near;
        return orthographic
            ? new(zoom.X, 0, 0, 0, 0, zoom.Y, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(far + near) / depth, 1)
            : new(zoom.X, 0, 0, 0, 0, zoom.Y, 0, 0, shift.X, shift.Y, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0);
    }
}
