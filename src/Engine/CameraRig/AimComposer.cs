using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Turns a virtual camera, without roll, so that its <see cref="VirtualCamera.LookAt"/> target stays in frame.</summary>
public sealed partial class AimComposer : ScreenFraming
{
    /// <summary>From the target to the point that is framed, along the target's own axes.</summary>
    [Stored] public Vector3 TrackedObjectOffset { get; set; }

    /// <summary>The seconds that it takes to catch up.</summary>
    [Stored] public float HorizontalDamping { get; set; } = 0.5f;

    /// <inheritdoc cref="HorizontalDamping"/>
    [Stored] public float VerticalDamping { get; set; } = 0.5f;

    private protected override Vector3 PointOf(Transform target, in CameraState state) =>
        (target.Get<TargetGroup>()?.Measure(state.Rotation)?.Center ?? target.Position)
        + Vector3.Transform(TrackedObjectOffset, target.Rotation);

    private protected override void Compose(ref CameraState state, Transform target, Vector3 point, in RigFrame frame)
    {
        var way = point - state.Position;
        float distance = way.Length();
        if (distance < 1e-4f) return;
        way /= distance;

        // The view as it is one unit ahead. A target beside or behind the camera counts as far off the screen.
        float height = state.Lens.HeightAt(distance) / distance;
        var size = new Vector2(height * frame.Aspect, height);
        var local = Vector3.Transform(way, Quaternion.Inverse(state.Rotation));
        var sideways = local.Z < 0 ? new Vector2(MathF.CopySign(1, local.X), local.Y) : local.AsVector2();
        var seen = sideways / Math.Max(local.Z, 0.01f) / size;
        var wanted = WantedScreenPoint(seen, new(HorizontalDamping, VerticalDamping), hasSoftZone: true, frame);
        bool isLevel = Math.Abs(Vector3.Dot(Vector3.Transform(Vector3.UnitX, state.Rotation), frame.Up)) < 1e-4f;
        if (wanted == seen && isLevel) return;

        // The pitch and yaw that turn the ray through the wanted screen point onto the way to the target.
        var ray = Vector3.Normalize(new(wanted * size, 1));
        var upright = Angles.FromTo(Vector3.UnitY, frame.Up);
        way = Vector3.Transform(way, Quaternion.Inverse(upright));
        float pitch = MathF.Asin(Math.Clamp(way.Y / float.Hypot(ray.Y, ray.Z), -1, 1)) - MathF.Atan2(ray.Y, ray.Z);
        float yaw = MathF.Atan2(way.X, way.Z) - MathF.Atan2(ray.X, ray.Z * MathF.Cos(pitch) - ray.Y * MathF.Sin(pitch));
        state.Rotation = upright * Quaternion.CreateFromYawPitchRoll(yaw, -pitch, 0);
    }
}
