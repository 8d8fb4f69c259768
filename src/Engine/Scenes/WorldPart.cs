namespace Kelvarin.Engine;

/// <summary>
/// A per-world system that runs every frame: tweens, layout, pointer events, physics. It is created on first use
/// (<see cref="World.Part{T}"/>), so the world doesn't depend on any of them.
/// </summary>
public abstract class WorldPart
{
    public World World { get; internal set; } = null!;

    /// <summary>The part's position in every phase except drawing. Parts of equal order run in order of creation.</summary>
    protected internal virtual PartOrder Order => PartOrder.Default;

    /// <summary>Called first in the frame, to process input.</summary>
    protected internal virtual void OnInput() { }

    /// <summary>Called before the components' fixed-step hooks: bodies leave their interpolated pose.</summary>
    protected internal virtual void OnBeforeStep() { }

    /// <summary>Called after the components' fixed-step hooks.</summary>
    protected internal virtual void OnStep() { }

    /// <summary>After the frame's last step, if it has any, and before the frame hooks: bodies take their interpolated pose.</summary>
    protected internal virtual void OnStepsDone() { }

    /// <summary>Called after frame hooks and routines and before late hooks: tweens and animators run here.</summary>
    protected internal virtual void OnAnimate() { }

    /// <summary>Called after the late hooks, to finish whatever drawing depends on, such as layout.</summary>
    protected internal virtual void OnBeforeDraw() { }

    /// <summary>Records the part's draw calls. Parts draw in <see cref="DrawOrder"/>: cameras at 0, the user interface at 100.</summary>
    protected internal virtual void OnDraw(DrawQueue queue) { }

    protected internal virtual int DrawOrder => 0;

    /// <summary>Called when another scene becomes active, before its objects exist: reset what a scene may have changed.</summary>
    protected internal virtual void OnSceneActivated() { }

    protected internal virtual void OnDispose() { }
}
