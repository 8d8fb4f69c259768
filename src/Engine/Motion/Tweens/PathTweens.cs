using System.Numerics;

namespace Kelvarin.Engine;

public static class PathTweens
{
    static readonly PathValue<RectTransform> _anchored = new(r => r.AnchoredPosition3, (r, v) => r.AnchoredPosition3 = v);
    static readonly PathValue<Transform> _local = new(t => t.LocalPosition, (t, v) => t.LocalPosition = v);
    static readonly PathValue<Transform> _world = new(t => t.Position, (t, v) => t.Position = v) { IsInWorld = true };
    static readonly PathValue<PhysicsBody> _body = new(b => b.Transform.Position, (b, v) => b.MoveTo(v)) { IsInWorld = true };

    /// <summary>
    /// Moves the anchored position from its current value through all points. Curved paths are smooth, closed ones return to the start.
    /// Relative points are offsets from the start.
    /// </summary>
    /// <param name="facing">How it turns on the way; null keeps its rotation.</param>
    public static Tween MoveAlong(this RectTransform rect, ReadOnlySpan<Vector3> points, float duration,
        bool isCurved = true, bool isClosed = false, PathFacing? facing = null) =>
        MoveAlong(rect, new PathPlan(points, isCurved, isClosed) { Facing = facing }, duration);

    internal static Tween MoveAlong(RectTransform rect, PathPlan plan, float duration) => _anchored.Tween(rect, plan, duration);
    internal static Tween MoveLocalAlong(Transform transform, PathPlan plan, float duration) => _local.Tween(transform, plan, duration);
    internal static Tween MoveWorldAlong(Transform transform, PathPlan plan, float duration) => _world.Tween(transform, plan, duration);

    /// <summary>Sends a body along world positions, so that walls stop it. Bodies move in game time.</summary>
    internal static Tween MoveAlong(PhysicsBody body, PathPlan plan, float duration) => _body.Tween(body, plan, duration).OnGameTime();

    sealed class PathValue<T>(Func<T, Vector3> get, Action<T, Vector3> set) : TweenValue where T : Component
    {
        /// <summary>The points are world positions, not positions in the parent.</summary>
        public bool IsInWorld { get; init; }

        public Tween Tween(T target, PathPlan plan, float duration)
        {
            var run = Tweens.Start(target, this, duration);
            run.Extra = plan;
            return new Tween(run);
        }

        public override Vector4 Read(TweenState run) => Pack(get((T)run.Target));
        public override void Write(TweenState run, Vector4 value) => set((T)run.Target, Unpack<Vector3>(value));
        public override void Begin(TweenState run) => ((PathPlan)run.Extra!).Begin(get((T)run.Target), run.IsRelative);
        public override float? Distance(TweenState run) => ((PathPlan)run.Extra!).Route.Length;

        public override void Show(TweenState run, float progress)
        {
            var plan = (PathPlan)run.Extra!;
            if (run.IsFrom) progress = 1 - progress;
            float distance = Math.Clamp(progress, 0, 1) * plan.Route.Length;
            Write(run, Pack(plan.Route.PointAt(distance)));
            plan.Facing?.Turn(((T)run.Target).Transform, plan.Route, distance, IsInWorld);
        }
    }
}

/// <summary>The points of a path whose first one is where the target is when the tween starts.</summary>
sealed class PathPlan(ReadOnlySpan<Vector3> points, bool isCurved, bool isClosed)
{
    readonly Vector3[] _points = points.ToArray();

    /// <summary>The handles of each stretch; they replace the smooth curve.</summary>
    public ControlPoint[] ControlPoints { get; init; } = [];

    public PathFacing? Facing { get; init; }
    public WaypointPath Route { get; private set; } = new([default]);

    public void Begin(Vector3 start, bool isRelative)
    {
        var offset = isRelative ? start : default;
        var handles = ControlPoints.Select(handle => new ControlPoint(offset + handle.A, offset + handle.B));
        Route = new WaypointPath([start, .. _points.Select(point => offset + point)], isCurved, isClosed, [.. handles]);
    }
}
