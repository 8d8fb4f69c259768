namespace Kelvarin.Engine;

/// <summary>
/// Something that works for the whole world each frame: tweens, layout, pointer events, physics. It is made when it is first
/// asked for (<see cref="World.Part{T}"/>), so the world knows none of them by name.
/// </summary>
public abstract class WorldPart
{
    public World World { get; internal set; } = null!;

    /// <summary>Its place among the parts in every phase but drawing. Parts of equal order run in the order of their creation.</summary>
    protected internal virtual PartOrder Order => PartOrder.Default;

    /// <summary>Before anything else of the frame: what came in from outside.</summary>
    protected internal virtual void OnInput() { }

    /// <summary>After the fixed-step hooks of the components.</summary>
    protected internal virtual void OnStep() { }

    /// <summary>After the frame's last step, if it has any, and before the frame hooks: bodies take their interpolated pose.</summary>
    protected internal virtual void OnStepsDone() { }

    /// <summary>After frame hooks and routines, before late hooks: what moves by itself.</summary>
    protected internal virtual void OnAnimate() { }

    /// <summary>After late hooks: what must be settled before the frame is drawn.</summary>
    protected internal virtual void OnBeforeDraw() { }

    /// <summary>
    /// Puts what it shows into the frame's queue. Parts draw by <see cref="DrawOrder"/>: cameras at 0, the user interface at 100.
    /// </summary>
    protected internal virtual void OnDraw(DrawQueue queue) { }

    protected internal virtual int DrawOrder => 0;

    protected internal virtual void OnDispose() { }
}
