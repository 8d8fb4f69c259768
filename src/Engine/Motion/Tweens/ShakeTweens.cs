using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Shakes and punches. They always end exactly at the start value.</summary>
public static class ShakeTweens
{
    static readonly Offsets<RectTransform> _anchored = new(r => r.AnchoredPosition3, (r, v) => r.AnchoredPosition3 = v);
    static readonly Offsets<Transform> _local = new(t => t.LocalPosition, (t, v) => t.LocalPosition = v);
    static readonly Offsets<Transform> _angles = new(t => t.LocalAngles, (t, v) => t.LocalAngles = v);
    static readonly Offsets<Transform> _scale = new(t => t.LocalScale, (t, v) => t.LocalScale = v);

    /// <param name="strength">The maximum offset.</param>
    /// <param name="perSecond">Oscillations per second.</param>
    /// <param name="randomness">Degrees by which a swing may deviate from straight back; 90 or more is any direction.</param>
    /// <param name="fadesOut">Whether the shake weakens towards the end.</param>
    public static Tween Shake(
        this RectTransform rect, Vector2 strength, float duration, float perSecond = 10, float randomness = 90, bool fadesOut = true) =>
        _anchored.Tween(rect, new Shaking(new(strength, 0), perSecond, randomness, fadesOut), duration);

    /// <inheritdoc cref="Shake"/>
    public static Tween ShakeLocal(
        this Transform transform, Vector3 strength, float duration, float perSecond = 10, float randomness = 90, bool fadesOut = true) =>
        _local.Tween(transform, new Shaking(strength, perSecond, randomness, fadesOut), duration);

    /// <inheritdoc cref="Shake"/>
    public static Tween ShakeAngles(
        this Transform transform, Vector3 strength, float duration, float perSecond = 10, float randomness = 90, bool fadesOut = true) =>
        _angles.Tween(transform, new Shaking(strength, perSecond, randomness, fadesOut), duration);

    /// <inheritdoc cref="Shake"/>
    public static Tween ShakeScale(
        this Transform transform, float strength, float duration, float perSecond = 10, float randomness = 90, bool fadesOut = true) =>
        _scale.Tween(transform, new Shaking(new(strength), perSecond, randomness, fadesOut) { IsEven = true }, duration);

    /// <summary>Knocks the anchored position away by an offset, from where it springs back.</summary>
    /// <param name="perSecond">Oscillations per second.</param>
    /// <param name="elasticity">How far it swings beyond its start, from 0 (not at all) to 1.</param>
    public static Tween Punch(this RectTransform rect, Vector2 offset, float duration, float perSecond = 10, float elasticity = 1) =>
        _anchored.Tween(rect, new Recoil(new(offset, 0), perSecond, elasticity), duration);

    /// <inheritdoc cref="Punch"/>
    public static Tween PunchLocal(
        this Transform transform, Vector3 offset, float duration, float perSecond = 10, float elasticity = 1) =>
        _local.Tween(transform, new Recoil(offset, perSecond, elasticity), duration);

    /// <inheritdoc cref="Punch"/>
    public static Tween PunchAngles(
        this Transform transform, Vector3 angles, float duration, float perSecond = 10, float elasticity = 1) =>
        _angles.Tween(transform, new Recoil(angles, perSecond, elasticity), duration);

    /// <inheritdoc cref="Punch"/>
    public static Tween PunchScale(
        this Transform transform, Vector3 growth, float duration, float perSecond = 10, float elasticity = 1) =>
        _scale.Tween(transform, new Recoil(growth, perSecond, elasticity), duration);

    abstract record Motion
    {
        public abstract Vector3 OffsetAt(float progress, double duration);
    }

    sealed record Recoil(Vector3 Punch, float PerSecond, float Elasticity) : Motion
    {
        public override Vector3 OffsetAt(float progress, double duration)
        {
            // Each half swing is slower to turn than to pass the middle, and weaker than the one before.
            int swings = Math.Max(1, (int)(2 * PerSecond * duration));
            float at = Math.Clamp(progress, 0, 1) * swings, swing = MathF.Sin(at * MathF.PI);
            return Punch * (1 - at / swings) * (swing < 0 ? swing * Elasticity : swing);
        }
    }

    sealed record Shaking(Vector3 Strength, float PerSecond, float Randomness, bool FadesOut) : Motion
    {
        readonly int _seed = World.Current.Random.Next(int.MaxValue);

        /// <summary>Applies the same offset to all three axes.</summary>
        public bool IsEven { get; init; }

        public override Vector3 OffsetAt(float progress, double duration)
        {
            int swings = Math.Max(2, (int)(PerSecond * duration));
            float at = Math.Clamp(progress, 0, 1) * swings;
            int swing = Math.Min((int)at, swings - 1);
            return Vector3.Lerp(Turning(swing), Turning(swing + 1), at - swing);

            Vector3 Turning(int number)
            {
                if (number == 0 || number == swings) return default;
                float spread = Randomness * MathF.PI / 180, back = (number & 1) * MathF.PI;
                float angle = back + spread * Chance(number), other = back + spread * Chance(~number);
                // In a plane each swing has a direction; along one axis it has only a length.
                if (Strength.X != 0 && Strength.Y != 0) angle += MathF.PI * Chance(0);
                else if (Strength.X == 0) angle += MathF.PI / 2;
                float force = FadesOut ? 1 - (float)number / swings : 1;
                return Strength * force
                    * (IsEven ? new(MathF.Cos(other)) : new Vector3(MathF.Cos(angle), MathF.Sin(angle), MathF.Cos(other)));
            }
        }

        /// <summary>A deterministic pseudo-random value from -1 to 1.</summary>
        float Chance(int number)
        {
            uint bits = (uint)(_seed ^ number * 0x2545F491);
            bits = (bits ^ bits >> 16) * 0x45D9F3B;
            bits = (bits ^ bits >> 16) * 0x45D9F3B;
            return (bits >> 8) / (float)(1 << 23) - 1;
        }
    }

    sealed class Offsets<T>(Func<T, Vector3> get, Action<T, Vector3> set) : TweenValue where T : Transform
    {
        public Tween Tween(T target, Motion motion, float duration)
        {
            var run = Tweens.Start(target, this, duration);
            run.Extra = motion;
            return new Tween(run).Ease(Ease.Linear);
        }

        public override Vector4 Read(TweenState run) => Pack(get((T)run.Target));
        public override void Write(TweenState run, Vector4 value) => set((T)run.Target, Unpack<Vector3>(value));
        public override void Begin(TweenState run) => run.From = run.To = Read(run);
        public override float? Distance(TweenState run) => null;
        public override void Show(TweenState run, float progress) =>
            Write(run, run.From + Pack(((Motion)run.Extra!).OffsetAt(progress, run.Duration)));
    }
}
