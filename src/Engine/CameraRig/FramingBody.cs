using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Which extents of a <see cref="TargetGroup"/> must fit the view.</summary>
public enum GroupFramingMode { None, Horizontal, Vertical, HorizontalAndVertical }

/// <summary>How a perspective camera makes a group fit. An orthographic one always zooms.</summary>
public enum GroupAdjustment { ZoomOnly, DollyOnly, DollyThenZoom }

/// <summary>Moves a virtual camera, without turning it, so that its <see cref="VirtualCamera.Follow"/> target stays in frame.</summary>
public sealed partial class FramingBody : ScreenFraming
{
    /// <summary>The orthographic size or field of view while a group is framed.</summary>
    float? _zoom;

    /// <summary>The seconds that it takes to catch up along the camera's own x.</summary>
    [Stored] public float XDamping { get; set; } = 1;

    [Stored] public float YDamping { get; set; } = 1;

    /// <summary>Also damps the zoom to a group.</summary>
    [Stored] public float ZDamping { get; set; } = 1;

    [Stored] public float CameraDistance { get; set; } = 10;

    /// <summary>World units by which the distance may vary before the camera follows.</summary>
    [Stored] public float DeadZoneDepth { get; set; }

    /// <summary>The target may leave the soft zone, and the screen, while the camera catches up.</summary>
    [Stored] public bool UnlimitedSoftZone { get; set; }

    [Stored] public GroupFramingMode GroupFramingMode { get; set; } = GroupFramingMode.HorizontalAndVertical;
    [Stored] public GroupAdjustment AdjustmentMode { get; set; }

    /// <summary>The share of the view that a group fills.</summary>
    [Stored] public float GroupFramingSize { get; set; } = 0.8f;

    /// <summary>How much nearer than <see cref="CameraDistance"/> it may go for a group.</summary>
    [Stored] public float MaxDollyIn { get; set; } = 5000;

    /// <summary>How much further away than <see cref="CameraDistance"/> it may go for a group.</summary>
    [Stored] public float MaxDollyOut { get; set; } = 5000;

    [Stored] public float MinimumDistance { get; set; } = 1;
    [Stored] public float MaximumDistance { get; set; } = 5000;
    [Stored] public float MinimumFOV { get; set; } = 3;
    [Stored] public float MaximumFOV { get; set; } = 60;
    [Stored] public float MinimumOrthoSize { get; set; } = 1;
    [Stored] public float MaximumOrthoSize { get; set; } = 5000;

    private protected override Vector3 PointOf(Transform target, in CameraState state) =>
        target.Get<TargetGroup>()?.Measure(state.Rotation)?.Center ?? target.Position;

    private protected override void Compose(ref CameraState state, Transform target, Vector3 point, in RigFrame frame)
    {
        var lens = state.Lens;
        float distance = CameraDistance;
        float zoom = lens.Orthographic ? lens.OrthographicSize : lens.FieldOfView;
        bool hasGroup = false;
        if (GroupFramingMode != GroupFramingMode.None && target.Get<TargetGroup>()?.Measure(state.Rotation) is { } group)
            (distance, zoom, hasGroup) = (DistanceFor(group.Size, lens, frame.Aspect), ZoomFor(group.Size, lens, frame.Aspect), true);
        state.Lens = DampZoom(lens, zoom, hasGroup, frame);

        var local = Vector3.Transform(point - state.Position, Quaternion.Inverse(state.Rotation));
        float slack = frame.IsCut && CenterOnActivate ? 0 : Math.Max(DeadZoneDepth, 0) / 2;
        float depth = float.Lerp(local.Z, Math.Clamp(local.Z, distance - slack, distance + slack), frame.Damp(ZDamping));
        float height = state.Lens.HeightAt(depth);
        var size = new Vector2(height * frame.Aspect, height);
        var seen = local.AsVector2() / size;
        var wanted = WantedScreenPoint(seen, new(XDamping, YDamping), !UnlimitedSoftZone, frame);
        state.Position += Vector3.Transform(new Vector3((seen - wanted) * size, local.Z - depth), state.Rotation);
    }

    /// <summary>Eases into the zoom of a group, and back to the lens's own when there is none any more.</summary>
    LensSettings DampZoom(LensSettings lens, float wanted, bool hasGroup, in RigFrame frame)
    {
        if (_zoom is null && !hasGroup) return lens;
        float zoom = float.Lerp(_zoom ?? (lens.Orthographic ? lens.OrthographicSize : lens.FieldOfView), wanted, frame.Damp(ZDamping));
        _zoom = hasGroup || Math.Abs(zoom - wanted) > 0.001f ? zoom : null;
        return lens.Orthographic ? lens with { OrthographicSize = zoom } : lens with { FieldOfView = zoom };
    }

    /// <summary>The height of a view that the group fills to <see cref="GroupFramingSize"/>.</summary>
    float ViewHeightFor(Vector3 size, float aspect) => GroupFramingMode switch
    {
        GroupFramingMode.Horizontal => size.X / aspect,
        GroupFramingMode.Vertical => size.Y,
        _ => Math.Max(size.X / aspect, size.Y),
    } / Math.Max(GroupFramingSize, 0.01f);

    float DistanceFor(Vector3 size, in LensSettings lens, float aspect)
    {
        if (lens.Orthographic || AdjustmentMode == GroupAdjustment.ZoomOnly) return CameraDistance;
        float fitting = ViewHeightFor(size, aspect) / lens.HeightAt(1) + size.Z / 2;
        return Limit(Limit(fitting, CameraDistance - MaxDollyIn, CameraDistance + MaxDollyOut), MinimumDistance, MaximumDistance);
    }

    float ZoomFor(Vector3 size, in LensSettings lens, float aspect)
    {
        float height = ViewHeightFor(size, aspect);
        if (lens.Orthographic) return Limit(height / 2, MinimumOrthoSize, MaximumOrthoSize);
        if (AdjustmentMode == GroupAdjustment.DollyOnly) return lens.FieldOfView;
        float toFront = Math.Max(DistanceFor(size, lens, aspect) - size.Z / 2, 0.01f);
        return Limit(float.RadiansToDegrees(2 * MathF.Atan(height / 2 / toFront)), MinimumFOV, MaximumFOV);
    }

    /// <summary>Unlike <see cref="Math.Clamp(float, float, float)"/>, it accepts limits that contradict each other.</summary>
    static float Limit(float value, float min, float max) => Math.Max(Math.Min(value, max), min);
}
