using System.Numerics;

namespace Kelvarin.Engine;

public static class PathTweens
{
    static readonly PathValue<RectTransform> _anchored = new(r => r.AnchoredPosition3, (r, v) => r.AnchoredPosition3 = v);
    static readonly PathValue<Transform> _local = new(t => t.LocalPosition, (t, v) => t.LocalPosition = v);
    static readonly PathValue<Transform> _world = new(t => t.Position, (t, v) => t.Position = v);

    /// <summary>
    /// Moves the anchored position from its current value through all points. Curved paths are smooth, closed ones return to the start.
    /// Relative points are offsets from the start.
    /// </summary>
    public static Tween MoveAlong(
        this RectTransform rect, ReadOnlySpan<Vector3> points, float duration, bool isCurved = true, bool isClosed = false) =>
        _anchored.Tween(rect, points, duration, isCurved, isClosed);

    /// <inheritdoc cref="MoveAlong"/>
    public static Tween MoveLocalAlong(
        this Transform transform, ReadOnlySpan<Vector3> points, float duration, bool isCurved = true, bool isClosed = false) =>
        _local.Tween(transform, points, duration, isCurved, isClosed);

    /// <inheritdoc cref="MoveAlong"/>
    public static Tween MoveWorldAlong(
        this Transform transform, ReadOnlySpan<Vector3> points, float duration, bool isCurved = true, bool isClosed = false) =>
        _world.Tween(transform, points, duration, isCurved, isClosed);

    sealed class Plan(Vector3[] points, bool isCurved, bool isClosed)
    {
        public WaypointPath Route { get; private set; } = new([default]);

        public void Begin(Vector3 start, bool isRelative) =>
            Route = new WaypointPath([start, .. isRelative ? points.Select(point => start + point) : points], isCurved, isClosed);
    }

    sealed class PathValue<T>(Func<T, Vector3> get, Action<T, Vector3> set) : TweenValue where T : Transform
    {
        public Tween Tween(T target, ReadOnlySpan<Vector3> points, float duration, bool isCurved, bool isClosed)
        {
            var run = Tweens.Start(target, this, duration);
            run.Extra = new Plan(points.ToArray(), isCurved, isClosed);
            return new Tween(run);
        }

        public override Vector4 Read(TweenState run) => Pack(get((T)run.Target));
        public override void Write(TweenState run, Vector4 value) => set((T)run.Target, Unpack<Vector3>(value));
        public override void Begin(TweenState run) => ((Plan)run.Extra!).Begin(get((T)run.Target), run.IsRelative);

        public override void Show(TweenState run, float progress)
        {
            var path = ((Plan)run.Extra!).Route;
            if (run.IsFrom) progress = 1 - progress;
            Write(run, Pack(path.PointAt(Math.Clamp(progress, 0, 1) * path.Length)));
        }
    }
}
