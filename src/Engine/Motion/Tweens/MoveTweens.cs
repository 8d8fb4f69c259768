using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Position, size and rotation tweens: <c>_hint.MoveYTo(100, 0.4f).Ease(Ease.OutQuint)</c>.</summary>
public static class MoveTweens
{
    static readonly TweenProperty<RectTransform, Vector2> _anchored = new(r => r.AnchoredPosition, (r, v) => r.AnchoredPosition = v);
    static readonly TweenProperty<RectTransform, float> _anchoredX =
        new(r => r.AnchoredPosition.X, (r, v) => r.AnchoredPosition = r.AnchoredPosition with { X = v });
    static readonly TweenProperty<RectTransform, float> _anchoredY =
        new(r => r.AnchoredPosition.Y, (r, v) => r.AnchoredPosition = r.AnchoredPosition with { Y = v });
    static readonly TweenProperty<RectTransform, Vector2> _size = new(r => r.Size, (r, v) => r.Size = v);
    static readonly TweenProperty<RectTransform, Vector4> _anchors = new(
        r => new(r.AnchorMin, r.AnchorMax.X, r.AnchorMax.Y),
        (r, v) => (r.AnchorMin, r.AnchorMax) = (new(v.X, v.Y), new(v.Z, v.W)));

    static readonly TweenProperty<Transform, Vector3> _local = new(t => t.LocalPosition, (t, v) => t.LocalPosition = v);
    static readonly TweenProperty<Transform, float> _localY =
        new(t => t.LocalPosition.Y, (t, v) => t.LocalPosition = t.LocalPosition with { Y = v });
    static readonly TweenProperty<Transform, Vector3> _world = new(t => t.Position, (t, v) => t.Position = v);
    static readonly TweenProperty<Transform, Vector3> _scale = new(t => t.LocalScale, (t, v) => t.LocalScale = v);
    static readonly TweenProperty<Transform, Vector3> _angles = new(AnglesOf, (t, v) => t.LocalAngles = v);
    static readonly Rotation _rotation = new();

    extension(RectTransform rect)
    {
        /// <summary>Tweens the anchored position.</summary>
        public Tween MoveTo(Vector2 to, float duration) => _anchored.Tween(rect, to, duration);
        public Tween MoveXTo(float to, float duration) => _anchoredX.Tween(rect, to, duration);
        public Tween MoveYTo(float to, float duration) => _anchoredY.Tween(rect, to, duration);
        public Tween MoveBy(Vector2 offset, float duration) => rect.MoveTo(offset, duration).Relative();

        public Tween SizeTo(Vector2 to, float duration) => _size.Tween(rect, to, duration);
        public Tween AnchorsTo(Vector2 min, Vector2 max, float duration) => _anchors.Tween(rect, new(min, max.X, max.Y), duration);
    }

    extension(Transform transform)
    {
        public Tween MoveLocalTo(Vector3 to, float duration) => _local.Tween(transform, to, duration);
        public Tween MoveLocalYTo(float to, float duration) => _localY.Tween(transform, to, duration);
        public Tween MoveWorldTo(Vector3 to, float duration) => _world.Tween(transform, to, duration);

        public Tween ScaleTo(Vector3 to, float duration) => _scale.Tween(transform, to, duration);
        public Tween ScaleTo(float to, float duration) => _scale.Tween(transform, new(to), duration);

        /// <summary>Rotates to these angles by the shortest arc.</summary>
        public Tween RotateTo(Vector3 angles, float duration) => _rotation.Tween(transform, angles, duration);

        /// <summary>Rotates about z, the usual case for UI.</summary>
        public Tween RotateTo(float angle, float duration) => transform.RotateTo(new Vector3(0, 0, angle), duration);

        /// <summary>Interpolates the angles themselves: 360 is a full turn.</summary>
        public Tween TurnTo(Vector3 angles, float duration) => _angles.Tween(transform, angles, duration);
        public Tween TurnTo(float angle, float duration) => transform.TurnTo(new Vector3(0, 0, angle), duration);

        /// <summary>Rotates by these angles, which may exceed a full turn.</summary>
        public Tween TurnBy(Vector3 angles, float duration) => transform.TurnTo(angles, duration).Relative();
        public Tween TurnBy(float angle, float duration) => transform.TurnBy(new Vector3(0, 0, angle), duration);
    }

    /// <summary>Reads an angle that rounding left just under 360 as 0; otherwise a turn to 360 would not move.</summary>
    static Vector3 AnglesOf(Transform transform)
    {
        var angles = transform.LocalAngles;
        return new(Near(angles.X), Near(angles.Y), Near(angles.Z));

        static float Near(float angle) => angle > 359.99f ? angle - 360 : angle;
    }

    sealed class Rotation : TweenValue
    {
        public Tween Tween(Transform transform, Vector3 angles, float duration)
        {
            var run = Tweens.Start(transform, this, duration);
            run.EndValue = Pack(Angles.ToRotation(angles));
            return new Tween(run);
        }

        public override Vector4 Read(TweenState run) => Pack(((Transform)run.Target).LocalRotation);
        public override void Write(TweenState run, Vector4 value) => ((Transform)run.Target).LocalRotation = Unpack<Quaternion>(value);

        public override void Begin(TweenState run)
        {
            var now = Read(run);
            var goal = run.IsRelative ? Pack(Unpack<Quaternion>(now) * Unpack<Quaternion>(run.EndValue)) : run.EndValue;
            (run.From, run.To) = run.IsFrom ? (goal, now) : (now, goal);
        }

        public override float? Distance(TweenState run) =>
            float.RadiansToDegrees(2 * MathF.Acos(Math.Min(Math.Abs(Vector4.Dot(run.From, run.To)), 1)));

        public override void Show(TweenState run, float progress) =>
            Write(run, progress == 1 ? run.To : Pack(Quaternion.Slerp(Unpack<Quaternion>(run.From), Unpack<Quaternion>(run.To), progress)));
    }
}
