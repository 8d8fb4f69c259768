using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum BrainUpdate
{
    /// <summary>Once a frame, after physics, tweens and animators and before the late hooks.</summary>
    LateUpdate,

    /// <summary>After each step of the physics.</summary>
    FixedUpdate,

    /// <summary>Only when code calls <see cref="CameraBrain.ManualUpdate"/>.</summary>
    ManualUpdate,
}

/// <summary>
/// Drives the <see cref="Camera"/> on its object from the live <see cref="VirtualCamera"/>, and blends when that changes.
/// </summary>
public sealed partial class CameraBrain : Component, IContentValidator, IDrawsGizmos
{
    CameraState _state, _outgoingState;
    VirtualCamera? _outgoing;
    CameraBlend? _blend;
    BlendHint _hint;
    double _time;
    float _blendTime;
    int _standbyTurn;

    /// <summary>Damping and blends run on real time, also at time scale 0.</summary>
    [Stored] public bool IgnoreTimeScale { get; set; }

    /// <summary>Its up axis is the vertical for aiming and blending; the world's y when left out.</summary>
    [Stored] public Transform? WorldUpOverride { get; set; }

    [Stored] public BrainUpdate UpdateMethod { get; set; }
    [Stored] public CameraBlend DefaultBlend { get; set; } = new();

    /// <summary>Blends for certain pairs of cameras. The one that names most of the pair wins.</summary>
    [Stored] public CustomBlend[] CustomBlends { get; set; } = [];

    /// <summary>The preview outlines what the camera sees, when it looks from elsewhere.</summary>
    [Stored] public bool ShowCameraFrustum { get; set; } = true;

    /// <summary>The live camera; during a blend, the one that it leads to.</summary>
    public VirtualCamera? ActiveVirtualCamera { get; private set; }

    public bool IsBlending => _blend is not null;

    /// <summary>Raised when a camera goes live without a blend.</summary>
    public Signal CameraCutEvent { get; } = new();

    /// <summary>Raised when a camera goes live, at the start of its blend.</summary>
    public Signal<(VirtualCamera Incoming, VirtualCamera? Outgoing)> CameraActivatedEvent { get; } = new();

    Vector3 Up => WorldUpOverride.Live()?.Up ?? Vector3.UnitY;

    /// <summary>Moves the rig on by the time of this frame.</summary>
    public void ManualUpdate() => Update(IgnoreTimeScale ? World.Clock.UnscaledDelta : World.Clock.Delta);

    public IEnumerable<string> Validate()
    {
        if (Get<Camera>() is null) yield return "it needs a Camera on its object";
    }

    public void DrawGizmos(Gizmos gizmos)
    {
        if (!ShowCameraFrustum || Get<Camera>() is not { } camera || camera == World.Part<Cameras>().Main) return;
        Span<Vector3> near = stackalloc Vector3[4], far = stackalloc Vector3[4];
        for (int i = 0; i < 4; i++)
        {
            // Around the view: 0,0 then 0,1 then 1,1 then 1,0.
            var corner = new Vector3(i / 2, i is 1 or 2 ? 1 : 0, camera.NearClipPlane);
            near[i] = camera.FromViewport(corner);
            far[i] = camera.FromViewport(corner with { Z = camera.FarClipPlane });
            gizmos.Line(near[i], far[i]);
        }
        gizmos.Polyline(near, closed: true);
        gizmos.Polyline(far, closed: true);
    }

    protected override void OnEnable() => World.Part<CameraRig>().Add(this);

    protected override void OnDisable()
    {
        World.Part<CameraRig>().Remove(this);
        (ActiveVirtualCamera, _outgoing, _blend) = (null, null, null);
    }

    internal void Update(float seconds)
    {
        if (Get<Camera>() is not { } camera) return;
        var all = World.Part<CameraRig>().VirtualCameras;
        var previous = ActiveVirtualCamera;
        var live = ActiveVirtualCamera = ChooseLive(all, camera);
        if (live is null)
        {
            _blend = null;
            return;
        }
        if (live != previous) BeginTransition(previous, live);

        _time += seconds;
        live.Update(_time, camera.Aspect, Up);
        _state = _blend is null ? live.State : AdvanceBlend(_blend, live, seconds, camera.Aspect);
        UpdateStandby(all, camera);
        Apply(camera);

        // Last, because listeners may change anything.
        if (live == previous) return;
        if (!IsBlending) CameraCutEvent.Invoke();
        CameraActivatedEvent.Invoke((live, previous.Live()));
        live.OnCameraLive.Invoke(previous.Live());
    }

    /// <summary>A brain takes the virtual cameras on the layers that its camera sees, so several rigs can stand side by side.</summary>
    static bool Serves(Camera camera, VirtualCamera candidate) => camera.SeesLayer(candidate.Object.Layer);

    static VirtualCamera? ChooseLive(List<VirtualCamera> all, Camera camera)
    {
        VirtualCamera? best = null;
        foreach (var candidate in all)
            if (Serves(camera, candidate) && (best is null || candidate.Priority >= best.Priority)) best = candidate;
        return best;
    }

    void BeginTransition(VirtualCamera? from, VirtualCamera to)
    {
        if (from is not null && to.Transitions.InheritPosition) to.Inherit(_state, _time);
        else if (to.StandbyUpdate == StandbyUpdate.Never && !(IsBlending && to == _outgoing)) to.PreviousStateIsValid = false;
        // A blend that interrupts another starts from the picture as it is.
        (_outgoing, _outgoingState, _blendTime) = (IsBlending ? null : from, _state, 0);
        _blend = from is not null && FindBlend(from.Object.Name, to.Object.Name) is { IsCut: false } blend ? blend : null;
        _hint = to.Transitions.BlendHint != BlendHint.None ? to.Transitions.BlendHint : from?.Transitions.BlendHint ?? BlendHint.None;
    }

    CameraBlend FindBlend(string from, string to)
    {
        var (found, best) = (DefaultBlend, -1);
        foreach (var custom in CustomBlends)
        {
            if ((custom.From != "" && custom.From != from) || (custom.To != "" && custom.To != to)) continue;
            int named = (custom.From != "" ? 1 : 0) + (custom.To != "" ? 2 : 0);
            if (named > best) (found, best) = (custom.Blend, named);
        }
        return found;
    }

    CameraState AdvanceBlend(CameraBlend blend, VirtualCamera live, float seconds, float aspect)
    {
        _blendTime += seconds;
        if (_blendTime >= blend.Time)
        {
            (_blend, _outgoing) = (null, null);
            return live.State;
        }
        if (_outgoing is { IsRunning: true })
        {
            _outgoing.Update(_time, aspect, Up);
            _outgoingState = _outgoing.State;
        }
        return CameraState.Lerp(_outgoingState, live.State, blend.WeightAt(_blendTime / blend.Time), _hint, Up);
    }

    void UpdateStandby(List<VirtualCamera> all, Camera camera)
    {
        _standbyTurn = (_standbyTurn + 1) % all.Count;
        for (int i = 0; i < all.Count; i++)
        {
            var other = all[i];
            if (other == ActiveVirtualCamera || (IsBlending && other == _outgoing) || !Serves(camera, other)) continue;
            if (other.StandbyUpdate == StandbyUpdate.Always || (other.StandbyUpdate == StandbyUpdate.RoundRobin && i == _standbyTurn))
                other.Update(_time, camera.Aspect, Up);
        }
    }

    void Apply(Camera camera)
    {
        var lens = _state.Lens;
        Transform.Position = _state.Position;
        Transform.Rotation = _state.Rotation * Angles.ToRotation(new(0, 0, lens.Dutch));
        (camera.Orthographic, camera.OrthographicSize) = (lens.Orthographic, lens.OrthographicSize);
        (camera.NearClipPlane, camera.FarClipPlane) = (lens.NearClipPlane, lens.FarClipPlane);
        (camera.FieldOfView, camera.LensShift) = (lens.FieldOfView, lens.LensShift);
        camera.UsePhysicalProperties = lens.IsPhysicalCamera;
        if (!lens.IsPhysicalCamera) return;
        camera.SensorSize = lens.SensorSize;
        camera.FocalLength = lens.SensorSize.Y / lens.HeightAt(1);
    }
}

/// <summary>The brains and virtual cameras of the world.</summary>
sealed class CameraRig : WorldPart
{
    readonly HookList _eachFrame = new(static brain =>
    {
        if (brain is CameraBrain { UpdateMethod: BrainUpdate.LateUpdate } due) due.ManualUpdate();
    });

    readonly HookList _eachStep = new(static brain =>
    {
        if (brain is CameraBrain { UpdateMethod: BrainUpdate.FixedUpdate } due) due.Update(due.World.Clock.FixedStep);
    });

    /// <summary>In the order in which they were enabled.</summary>
    public List<VirtualCamera> VirtualCameras { get; } = [];

    protected internal override PartOrder Order => PartOrder.CameraRig;

    protected internal override void OnStep() => _eachStep.Run();
    protected internal override void OnAnimate() => _eachFrame.Run();

    public void Add(CameraBrain brain)
    {
        _eachFrame.Add(brain);
        _eachStep.Add(brain);
    }

    public void Remove(CameraBrain brain)
    {
        _eachFrame.Remove(brain);
        _eachStep.Remove(brain);
    }
}
