using System.Numerics;

namespace Kelvarin.Engine;

// Starting, stopping and the time of each frame.
partial class ParticleSystem
{
    /// <summary>Longer frames are cut into steps, so that an effect looks alike at any frame rate.</summary>
    const float LongestStep = 1 / 30f;

    /// <summary>Beyond this the steps grow instead, so that no jump in time stalls the game.</summary>
    const int MostSteps = 120;

    static readonly Action<ParticleSystem> PlayOne = static system => system.Play(withChildren: false);
    static readonly Action<ParticleSystem> StopOne = static system => system.Stop(withChildren: false);
    static readonly Action<ParticleSystem> PauseOne = static system => system.Pause(withChildren: false);
    static readonly Action<ParticleSystem> ClearOne = static system => system.Clear(withChildren: false);

    bool _isStarting, _awaitsEnd;
    float _delay, _unseenTime;

    /// <summary>Where the emitter stood in the last frame, if it was simulated then.</summary>
    Vector3? _lastPosition;

    /// <summary>Fires when it and all systems below it have finished, before the <see cref="StopAction"/>.</summary>
    public Signal Stopped { get; } = new();

    /// <summary>Seconds since emission began, within the current loop.</summary>
    public float Time { get; private set; }

    public bool IsEmitting { get; private set; }
    public bool IsPaused { get; private set; }

    /// <summary>Emits or still has particles, and isn't paused.</summary>
    public bool IsPlaying => !IsPaused && IsAlive(withChildren: false);

    /// <summary>Another system emits its particles; it has no timeline of its own.</summary>
    internal bool IsSubEmitter { get; set; }

    ParticleSystem? Outer => Object.Parent?.Get<ParticleSystem>();
    bool PlaysOnAwake => PlayOnAwake && Outer?.PlaysOnAwake != false;
    bool UsesUnscaledTime => UseUnscaledTime || Outer?.UsesUnscaledTime == true;

    /// <summary>Resumes after a pause, or starts emitting from the beginning. Does nothing while it emits; live particles stay.</summary>
    public void Play(bool withChildren = true)
    {
        if (withChildren) ForEachBelow(Object, PlayOne);
        bool wasPaused = IsPaused && IsAlive(withChildren: false);
        IsPaused = false;
        if (wasPaused || IsEmitting || !IsRunning) return;
        Random.Seed(RandomSeed ?? World.Part<ParticleWorld>().NextSeed());
        (IsEmitting, _isStarting, _awaitsEnd, _isReleased) = (true, true, true, false);
        (Time, _emissionCarry) = (0, 0);
        _delay = Loop && Prewarm ? 0 : StartDelay.At(0, Random.Next());
    }

    /// <summary>Removes all particles, also of the systems below, and plays from the beginning.</summary>
    public void Restart()
    {
        Stop();
        Clear();
        Play();
    }

    /// <summary>Ends the emission; live particles finish their lives.</summary>
    public void Stop(bool withChildren = true)
    {
        if (withChildren) ForEachBelow(Object, StopOne);
        (IsEmitting, IsPaused, _isReleased) = (false, false, true);
    }

    /// <summary>Freezes it until <see cref="Play"/>.</summary>
    public void Pause(bool withChildren = true)
    {
        if (withChildren) ForEachBelow(Object, PauseOne);
        IsPaused = true;
    }

    /// <summary>Removes all particles and trails at once, without sub-emitters; the emission goes on.</summary>
    public void Clear(bool withChildren = true)
    {
        if (withChildren) ForEachBelow(Object, ClearOne);
        ParticleCount = 0;
        _events.Clear();
        Trails?.Clear();
        Lights?.SwitchOff();
    }

    /// <summary>True while it emits or anything of it can still be seen.</summary>
    public bool IsAlive(bool withChildren = true) =>
        IsEmitting && !IsSubEmitter || ParticleCount > 0 || Trails is { HasPoints: true } || withChildren && AnyAliveBelow(Object);

    /// <summary>Advances this system alone by so many seconds, also while it is paused.</summary>
    public void Simulate(float seconds)
    {
        if (!IsRunning || !(seconds >= 0) || !float.IsFinite(seconds)) return;
        Space.Update(this);
        SubEmitters?.Claim(this);
        var travel = _isStarting || _lastPosition is not { } last ? default : Space.EmitterPosition - last;
        if (_isStarting)
        {
            _isStarting = false;
            if (!IsSubEmitter) WarmUp();
        }
        Advance(seconds, travel, StepsFor(seconds));
        _lastPosition = IsAlive(withChildren: false) ? Space.EmitterPosition : null;
    }

    protected override void OnWake() => SubEmitters?.Claim(this);

    protected override void OnEnable()
    {
        World.Part<ParticleWorld>().Systems.Add(this);
        if (PlaysOnAwake) Play(withChildren: false);
    }

    protected override void OnDisable()
    {
        World.Part<ParticleWorld>().Systems.Remove(this);
        Stop(withChildren: false);
        Clear(withChildren: false);
        (_awaitsEnd, _isReleased) = (false, false);
    }

    internal void NextFrame()
    {
        if (IsPaused) return;
        if (IsAlive(withChildren: false)) SimulateFrame();
        if (!_awaitsEnd || !IsRunning || IsSubEmitter || IsAlive()) return;
        _awaitsEnd = false;
        Stopped.Invoke();
        // A listener may have destroyed or restarted it.
        if (!IsRunning || _awaitsEnd) return;
        if (StopAction == ParticleStopAction.Disable) Object.IsActive = false;
        if (StopAction == ParticleStopAction.Destroy) Object.Destroy();
    }

    /// <summary>Simulates the time before the first frame, with the sub-emitters in step, or their particles would all be new.</summary>
    void WarmUp()
    {
        float seconds = StartTime + (Loop && Prewarm ? MathF.Ceiling(StartLifetime.Peak / Duration) * Duration : 0);
        if (seconds is not (> 0 and < float.PositiveInfinity)) return;
        int steps = StepsFor(seconds);
        for (int i = 0; i < steps; i++)
        {
            SubEmitters?.SimulateTargets(this, seconds / steps);
            Advance(seconds / steps, default, 1);
        }
    }

    void SimulateFrame()
    {
        float seconds = (UsesUnscaledTime ? World.Clock.UnscaledDelta : World.Clock.Delta) * SimulationSpeed;
        if (IsCulled())
        {
            if (CullingMode == ParticleCulling.PauseAndCatchUp) _unseenTime += seconds;
            _lastPosition = null;
            return;
        }
        (seconds, _unseenTime) = (seconds + _unseenTime, 0);
        Simulate(seconds);
    }

    bool IsCulled()
    {
        if (CullingMode == ParticleCulling.AlwaysSimulate || CullingMode == ParticleCulling.Automatic && !Loop) return false;
        return !_isStarting && Space.Host is null && Get<ParticleSystemRenderer>() is { IsVisible: false };
    }

    /// <param name="travel">How far the emitter has moved in the world during this time.</param>
    void Advance(float seconds, Vector3 travel, int steps)
    {
        var velocity = seconds > 0 ? travel / seconds : default;
        if (EmitterVelocityMode == EmitterVelocityMode.Rigidbody) velocity = ParticlePhysics.BodyVelocity(Object) ?? velocity;
        for (int i = 1; i <= steps && IsRunning; i++)
        {
            RunStep(new ParticleStep(this, seconds / steps)
            {
                EmitterVelocity = Vector3.TransformNormal(velocity, Space.FromWorld),
                EmitterTravel = travel / steps,
                EmitterLag = travel * (steps - i) / steps,
            });
            DeliverEvents();
        }
    }

    /// <summary>The tolerance keeps a frame of just the longest step in one piece.</summary>
    static int StepsFor(float seconds) => (int)Math.Clamp(MathF.Ceiling(seconds / LongestStep - 0.01f), 1, MostSteps);

    static void ForEachBelow(SceneObject at, Action<ParticleSystem> action)
    {
        for (int i = 0; i < at.ChildCount; i++)
        {
            var child = at.Child(i);
            if (child.Get<ParticleSystem>() is { } system) action(system);
            ForEachBelow(child, action);
        }
    }

    static bool AnyAliveBelow(SceneObject at)
    {
        for (int i = 0; i < at.ChildCount; i++)
        {
            var child = at.Child(i);
            if (child.Get<ParticleSystem>()?.IsAlive(withChildren: false) == true || AnyAliveBelow(child)) return true;
        }
        return false;
    }
}
