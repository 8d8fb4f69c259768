using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How often a virtual camera is updated while it isn't live.</summary>
public enum StandbyUpdate
{
    /// <summary>It jumps to its target when it goes live.</summary>
    Never,
    Always,

    /// <summary>One of those on standby in each frame.</summary>
    RoundRobin,
}

/// <summary>How a virtual camera goes live.</summary>
public sealed partial class CameraTransitions
{
    [Stored] public BlendHint BlendHint;

    /// <summary>It begins where the real camera is, and its damping takes it from there.</summary>
    [Stored] public bool InheritPosition;
}

/// <summary>
/// Holds the body and the aim of a virtual camera on an object of their own. While it is disabled, neither has any effect.
/// </summary>
public sealed class CameraPipeline : Component;

/// <summary>
/// A shot that a <see cref="CameraBrain"/> can show: its object's pose, moved by a <see cref="FramingBody"/> and turned by an
/// <see cref="AimComposer"/>. See docs/camera-rig.md.
/// </summary>
public sealed partial class VirtualCamera : Component
{
    double _lastUpdate;

    [Stored] public LensSettings Lens = new();

    /// <summary>The enabled camera with the highest priority is live; of equal ones, the one enabled last.</summary>
    [Stored] public int Priority { get; set; } = 10;

    /// <summary>What the body keeps in view.</summary>
    [Stored] public Transform? Follow { get; set; }

    /// <summary>What the aim turns to.</summary>
    [Stored] public Transform? LookAt { get; set; }

    [Stored] public CameraTransitions Transitions { get; set; } = new();
    [Stored] public StandbyUpdate StandbyUpdate { get; set; } = StandbyUpdate.RoundRobin;

    /// <summary>The object that holds the body and the aim; its own when left out.</summary>
    [Stored] public CameraPipeline? ComponentOwner { get; set; }

    /// <summary>Clear it after the target has jumped: the next update then frames it at once, without damping.</summary>
    public bool PreviousStateIsValid { get; set; }

    /// <summary>The result of its last update.</summary>
    public CameraState State { get; private set; }

    /// <summary>Raised with the camera that was live before, if any.</summary>
    public Signal<VirtualCamera?> OnCameraLive { get; } = new();

    protected override void OnEnable()
    {
        PreviousStateIsValid = false;
        World.Part<CameraRig>().VirtualCameras.Add(this);
    }

    protected override void OnDisable() => World.Part<CameraRig>().VirtualCameras.Remove(this);

    /// <summary>Moves it on to a time of the brain's clock.</summary>
    internal void Update(double time, float aspect, Vector3 up)
    {
        float seconds = (float)Math.Max(time - _lastUpdate, 0);
        var frame = new RigFrame(seconds, !PreviousStateIsValid, aspect, up);
        var state = new CameraState(Transform.Position, Transform.Rotation, Lens);
        if (ComponentOwner.Live() is not { IsEnabled: false })
        {
            var owner = ComponentOwner.Live()?.Object ?? Object;
            owner.Get<FramingBody>()?.Update(ref state, Follow.Live(), frame);
            owner.Get<AimComposer>()?.Update(ref state, LookAt.Live(), frame);
        }
        if (state.Position != Transform.Position) Transform.Position = state.Position;
        if (state.Rotation != Transform.Rotation) Transform.Rotation = state.Rotation;
        (State, _lastUpdate, PreviousStateIsValid) = (state, time, true);
    }

    /// <summary>Continues from the pose of another shot.</summary>
    internal void Inherit(in CameraState state, double time) =>
        (Transform.Position, _lastUpdate, PreviousStateIsValid) = (state.Position, time, true);
}

/// <summary>What the stages of a virtual camera need to know of one update. In a cut they frame their target without damping.</summary>
readonly record struct RigFrame(float Seconds, bool IsCut, float Aspect, Vector3 Up)
{
    /// <summary>The share of a distance that is covered in this update, when 99 % of it take <paramref name="damping"/> seconds.</summary>
    public float Damp(float damping) => IsCut || !(damping > 0) ? 1 : 1 - MathF.Pow(0.01f, Seconds / damping);
}
