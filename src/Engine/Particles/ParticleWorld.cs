using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>Advances all particle systems once a frame, after everything that moves their emitters.</summary>
sealed class ParticleWorld : WorldPart
{
    readonly List<ParticleSystem> _due = [];
    uint _playbacks;
    int _frame = -1;
    (Camera? Camera, Vector3 Position) _lastView;

    /// <summary>The enabled ones.</summary>
    public List<ParticleSystem> Systems { get; } = [];

    /// <summary>The enabled ones.</summary>
    public List<ParticleForceField> ForceFields { get; } = [];

    /// <summary>Of the main camera, in the last frame.</summary>
    public Vector3 CameraVelocity { get; private set; }

    protected internal override PartOrder Order => PartOrder.Particles;

    /// <summary>Differs for each playback, but repeats from run to run, so that screenshots do.</summary>
    public uint NextSeed() => ++_playbacks;

    protected internal override void OnBeforeDraw()
    {
        // This phase runs a second time after end-of-frame routines.
        if (_frame == World.Clock.Frame) return;
        _frame = World.Clock.Frame;
        FollowCamera();
        // Callbacks may enable and destroy systems meanwhile.
        _due.AddRange(Systems);
        foreach (var system in _due)
            if (system.IsRunning) system.InvokeGuarded(static system => ((ParticleSystem)system).NextFrame());
        _due.Clear();
    }

    void FollowCamera()
    {
        var camera = World.Part<Cameras>().Main;
        var position = camera?.Transform.Position ?? default;
        float seconds = World.Clock.UnscaledDelta;
        CameraVelocity = camera == _lastView.Camera && seconds > 0 ? (position - _lastView.Position) / seconds : default;
        _lastView = (camera, position);
    }
}
