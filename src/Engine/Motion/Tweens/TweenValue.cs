using System.Numerics;
using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Reads and writes the value that one kind of tween animates. All tweens of the kind share one instance, and values are packed into a
/// vector, so that starting a tween doesn't allocate.
/// </summary>
abstract class TweenValue
{
    public abstract Vector4 Read(TweenState run);
    public abstract void Write(TweenState run, Vector4 value);

    /// <summary>Computes the start and end values when the tween first starts.</summary>
    public virtual void Begin(TweenState run)
    {
        var now = Read(run);
        var goal = run.IsRelative ? now + run.EndValue : run.EndValue;
        (run.From, run.To) = run.IsFrom ? (goal, now) : (now, goal);
    }

    /// <summary>The way from start to end, for tweens with a speed; null when a speed has no meaning.</summary>
    public virtual float? Distance(TweenState run) => Vector4.Distance(run.From, run.To);

    /// <summary>Applies the value at a progress from 0 to 1; some eases go beyond.</summary>
    public virtual void Show(TweenState run, float progress) => Write(run, Vector4.Lerp(run.From, run.To, progress));

    /// <summary>Packs a float, vector or colour into a <c>Vector4</c>.</summary>
    public static Vector4 Pack<T>(T value) where T : unmanaged
    {
        var packed = Vector4.Zero;
        Unsafe.As<Vector4, T>(ref packed) = value;
        return packed;
    }

    public static T Unpack<T>(Vector4 packed) where T : unmanaged => Unsafe.As<Vector4, T>(ref packed);
}

/// <summary>Tweens a property made of one to four floats.</summary>
sealed class TweenProperty<TTarget, T>(Func<TTarget, T> get, Action<TTarget, T> set) : TweenValue where TTarget : class where T : unmanaged
{
    public override Vector4 Read(TweenState run) => Pack(get(Unsafe.As<TTarget>(run.Target)));
    public override void Write(TweenState run, Vector4 value) => set(Unsafe.As<TTarget>(run.Target), Unpack<T>(value));

    public Tween Tween(TTarget target, T to, float duration)
    {
        var run = Tweens.Start(target, this, duration);
        run.EndValue = Pack(to);
        return new Tween(run);
    }
}

/// <summary>Tweens an arbitrary value through a getter and a setter that each tween carries.</summary>
sealed class TweenAccess<T>(Func<T> get, Action<T> set) where T : unmanaged
{
    static readonly Kind _kind = new();
    static readonly bool _isMovable = default(T) is float or Vector2 or Vector3 or Vector4 or Color;

    public Tween Tween(object owner, T to, float duration)
    {
        if (!_isMovable) throw new NotSupportedException($"Tweens support floats, vectors and colours, not {typeof(T).Name}");
        var run = Tweens.Start(owner, _kind, duration);
        run.EndValue = TweenValue.Pack(to);
        run.Extra = this;
        return new Tween(run);
    }

    sealed class Kind : TweenValue
    {
        public override Vector4 Read(TweenState run) => Pack(((TweenAccess<T>)run.Extra!).Get());
        public override void Write(TweenState run, Vector4 value) => ((TweenAccess<T>)run.Extra!).Set(Unpack<T>(value));
    }

    T Get() => get();
    void Set(T value) => set(value);
}
