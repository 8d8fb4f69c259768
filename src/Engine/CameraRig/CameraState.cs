using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// What a virtual camera sets on the real one, apart from its pose. The members mean the same as on <see cref="Camera"/>.
/// </summary>
public partial struct LensSettings
{
    [Stored] public bool Orthographic;
    [Stored] public float FieldOfView = 60;
    [Stored] public float OrthographicSize = 5;
    [Stored] public float NearClipPlane = 0.3f;
    [Stored] public float FarClipPlane = 1000;

    /// <summary>Degrees of roll about the line of sight.</summary>
    [Stored] public float Dutch;

    [Stored] public bool IsPhysicalCamera;
    [Stored] public Vector2 SensorSize = new(36, 24);
    [Stored] public Vector2 LensShift;

    public LensSettings() { }

    /// <summary>The height of the view in world units, that far ahead.</summary>
    public readonly float HeightAt(float distance) =>
        2 * Math.Max(Orthographic ? OrthographicSize : distance * MathF.Tan(float.DegreesToRadians(FieldOfView) / 2), 0.0001f);

    /// <summary>The switches change half-way.</summary>
    public static LensSettings Lerp(in LensSettings from, in LensSettings to, float t) => (t < 0.5f ? from : to) with
    {
        FieldOfView = float.Lerp(from.FieldOfView, to.FieldOfView, t),
        OrthographicSize = float.Lerp(from.OrthographicSize, to.OrthographicSize, t),
        NearClipPlane = float.Lerp(from.NearClipPlane, to.NearClipPlane, t),
        FarClipPlane = float.Lerp(from.FarClipPlane, to.FarClipPlane, t),
        Dutch = float.Lerp(from.Dutch, to.Dutch, t),
        SensorSize = Vector2.Lerp(from.SensorSize, to.SensorSize, t),
        LensShift = Vector2.Lerp(from.LensShift, to.LensShift, t),
    };
}

/// <summary>The way that the position takes in a blend. The curved ones need a target on both cameras.</summary>
public enum BlendHint
{
    None,

    /// <summary>On a sphere around the target.</summary>
    SphericalPosition,

    /// <summary>On a circle around the target, with the height changing evenly.</summary>
    CylindricalPosition,
}

/// <summary>The shot of a virtual camera in one frame. <see cref="Target"/> is the point that it looks at or follows, if any.</summary>
public record struct CameraState(Vector3 Position, Quaternion Rotation, LensSettings Lens, Vector3? Target = null)
{
    public static CameraState Lerp(in CameraState from, in CameraState to, float t, BlendHint hint, Vector3 up)
    {
        var rotation = Quaternion.Slerp(from.Rotation, to.Rotation, t);
        var state = new CameraState(Vector3.Lerp(from.Position, to.Position, t), rotation, LensSettings.Lerp(from.Lens, to.Lens, t));
        if (from.Target is not { } fromTarget || to.Target is not { } toTarget) return state;
        var target = Vector3.Lerp(fromTarget, toTarget, t);
        state.Target = target;
        if (hint == BlendHint.None) return state;

        var (fromArm, toArm) = (from.Position - fromTarget, to.Position - toTarget);
        var axis = hint == BlendHint.CylindricalPosition ? up : Vector3.Zero;
        var (fromHeight, toHeight) = (axis * Vector3.Dot(fromArm, axis), axis * Vector3.Dot(toArm, axis));
        state.Position = target + Vector3.Lerp(fromHeight, toHeight, t) + Swing(fromArm - fromHeight, toArm - toHeight, t, up);
        return state;
    }

    /// <summary>Turns one vector into the other while its length changes evenly. Opposite ones turn about <paramref name="up"/>.</summary>
    static Vector3 Swing(Vector3 from, Vector3 to, float t, Vector3 up)
    {
        if (from.LengthSquared() < 1e-8f || to.LengthSquared() < 1e-8f) return Vector3.Lerp(from, to, t);
        var axis = Vector3.Cross(from, to);
        axis = axis.LengthSquared() < 1e-8f ? up : Vector3.Normalize(axis);
        var turn = Quaternion.CreateFromAxisAngle(axis, float.DegreesToRadians(Angles.Between(from, to)) * t);
        return Vector3.Transform(Vector3.Normalize(from), turn) * float.Lerp(from.Length(), to.Length(), t);
    }
}
