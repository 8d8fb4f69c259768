using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A stage of a virtual camera that keeps a target at a point of the screen. Inside the dead zone the target moves freely, beyond it the
/// camera catches up with damping, and it never leaves the soft zone. Points and sizes are shares of the view, y upwards.
/// </summary>
public abstract partial class ScreenFraming : Component
{
    Transform? _target;
    Vector3 _lastPoint, _velocity;

    [Stored] public float ScreenX { get; set; } = 0.5f;
    [Stored] public float ScreenY { get; set; } = 0.5f;
    [Stored] public float DeadZoneWidth { get; set; }
    [Stored] public float DeadZoneHeight { get; set; }
    [Stored] public float SoftZoneWidth { get; set; } = 0.8f;
    [Stored] public float SoftZoneHeight { get; set; } = 0.8f;

    /// <summary>From -0.5 to 0.5: shifts the soft zone around the dead zone, until their edges meet.</summary>
    [Stored] public float BiasX { get; set; }

    /// <inheritdoc cref="BiasX"/>
    [Stored] public float BiasY { get; set; }

    /// <summary>A cut puts the target on the screen point; otherwise only inside the dead zone.</summary>
    [Stored] public bool CenterOnActivate { get; set; } = true;

    /// <summary>It frames the point where the target will be in this many seconds.</summary>
    [Stored] public float LookaheadTime { get; set; }

    /// <summary>The seconds over which the target's velocity is smoothed for that.</summary>
    [Stored] public float LookaheadSmoothing { get; set; } = 1;

    /// <summary>Vertical motion is not predicted.</summary>
    [Stored] public bool LookaheadIgnoreY { get; set; }

    /// <summary>The point to frame, given the one that the target has now.</summary>
    private protected virtual Vector3 PointOf(Transform target, in CameraState state) => target.Position;

    private protected abstract void Compose(ref CameraState state, Transform target, Vector3 point, in RigFrame frame);

    internal void Update(ref CameraState state, Transform? target, RigFrame frame)
    {
        var point = target is not null && IsEnabled ? PointOf(target, state) : new(float.NaN);
        if (!float.IsFinite(point.X + point.Y + point.Z))
        {
            _target = null;
            return;
        }
        // The first target is framed at once; from one target to another the camera travels.
        if (_target is null) frame = frame with { IsCut = true };
        if (frame.IsCut || target != _target) _velocity = default;
        else if (frame.Seconds > 0)
            _velocity = Vector3.Lerp(_velocity, (point - _lastPoint) / frame.Seconds, frame.Damp(LookaheadSmoothing));
        (_target, _lastPoint) = (target, point);

        var lead = _velocity * LookaheadTime;
        if (LookaheadIgnoreY) lead -= frame.Up * Vector3.Dot(lead, frame.Up);
        state.Target = point;
        Compose(ref state, target!, point + lead, frame);
    }

    /// <summary>
    /// Where a target that is seen at <paramref name="seen"/> shall be after this update. Both count from the view's centre.
    /// </summary>
    private protected Vector2 WantedScreenPoint(Vector2 seen, Vector2 damping, bool hasSoftZone, in RigFrame frame)
    {
        var center = new Vector2(ScreenX - 0.5f, ScreenY - 0.5f);
        if (frame.IsCut && CenterOnActivate) return center;
        var dead = Vector2.Max(new(DeadZoneWidth, DeadZoneHeight), Vector2.Zero);
        var inside = Vector2.Clamp(seen, center - dead / 2, center + dead / 2);
        var wanted = seen + (inside - seen) * new Vector2(frame.Damp(damping.X), frame.Damp(damping.Y));
        if (!hasSoftZone) return wanted;

        var soft = Vector2.Max(new(SoftZoneWidth, SoftZoneHeight), dead);
        var softCenter = center + Vector2.Clamp(new(BiasX, BiasY), new(-0.5f), new(0.5f)) * (soft - dead);
        return Vector2.Clamp(wanted, softCenter - soft / 2, softCenter + soft / 2);
    }
}
