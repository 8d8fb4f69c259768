using System.Numerics;
using System.Runtime.CompilerServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// What a kind of tween changes and how. There is one object a kind, shared by all its tweens; values travel as four numbers,
/// so that starting a tween allocates nothing.
/// </summary>
abstract class TweenValue
{
    public abstract Vector4 Read(TweenState run);
    public abstract void Write(TweenState run, Vector4 value);

    /// <summary>Works out both ends, as the tween sets off for the first time.</summary>
    public virtual void Begin(TweenState run)
    {
        var now = Read(run);
        var goal = run.IsRelative ? now + run.EndValue : run.EndValue;
        (run.From, run.To) = run.IsFrom ? (goal, now) : (now, goal);
    }

    /// <summary>Shows a share of the way, 0 being the start and 1 the end; some eases go beyond.</summary>
    public virtual void Show(TweenState run, float way) => Write(run, Vector4.Lerp(run.From, run.To, way));

    /// <summary>Vectors, colours and floats are one to four floats in a row.</summary>
    public static Vector4 Pack<T>(T value) where T : unmanaged
    {
        var packed = Vector4.Zero;
        Unsafe.As<Vector4, T>(ref packed) = value;
        return packed;
    }

    public static T Unpack<T>(Vector4 packed) where T : unmanaged => Unsafe.As<Vector4, T>(ref packed);
}

/// <summary>A member of a class, of one to four floats.</summary>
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

/// <summary>Anything that can be read and written; the tween brings both functions along.</summary>
sealed class TweenAccess<T>(Func<T> get, Action<T> set) where T : unmanaged
{
    static readonly Kind _kind = new();
    static readonly bool _isMovable = default(T) is float or Vector2 or Vector3 or Vector4 or Color;

    public Tween Tween(object owner, T to, float duration)
    {
        if (!_isMovable) throw new NotSupportedException($"A tween moves floats, vectors and colours, no {typeof(T).Name}");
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
