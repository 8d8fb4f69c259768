namespace Kelvarin.Engine;

/// <summary>
/// The order in which <see cref="WorldPart"/>s run inside each phase of a frame (input, step, move, settle), whichever was created first.
/// Whatever decides comes before whatever moves, and whatever follows a moving object comes after it.
/// </summary>
public enum PartOrder
{
    /// <summary>Pointer events, sound and every part that doesn't depend on the others.</summary>
    Default,
    BehaviorTrees,
    PathFollowing,
    Physics2D,
    Physics3D,
    Tweens,
    Animators,

    /// <summary>Follows its targets in <see cref="WorldPart.OnBeforeDraw"/>, after everything that moves them.</summary>
    CameraRig,
    Layouts,

    /// <summary>Particles start where their emitters have been moved and laid out.</summary>
    Particles,

    /// <summary>Canvases follow the cameras, so they come last.</summary>
    Canvases,
}
