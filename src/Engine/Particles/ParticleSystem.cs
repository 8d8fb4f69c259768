using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Emits and simulates particles. A <see cref="ParticleSystemRenderer"/> on the same object draws them, for cameras or, below a
/// <see cref="UiParticle"/>, on a canvas. A module that is null is off. Start values are read over the system's duration.
/// </summary>
public sealed partial class ParticleSystem : Component, IContentValidator
{
    /// <summary>The upper limit of <see cref="MaxParticles"/>, and of a sensible rate a second.</summary>
    public const int ParticleLimit = 100_000;

    const float ShortestDuration = 0.01f;

    /// <summary>Seconds of emission, or of one loop.</summary>
    [Stored] public float Duration { get; set => field = value >= ShortestDuration ? value : ShortestDuration; } = 1;

    [Stored] public bool Loop { get; set; }

    /// <summary>A looping system starts as if it had been playing for a while.</summary>
    [Stored] public bool Prewarm { get; set; }

    /// <summary>Starts anew each time that its object is activated. Off, it also holds back the systems nested in it.</summary>
    [Stored] public bool PlayOnAwake { get; set; } = true;

    [Stored] public MinMaxCurve StartDelay { get; set; }

    /// <summary>Playback begins so many seconds in, with the particles emitted until then.</summary>
    [Stored] public float StartTime { get; set; }

    [Stored] public MinMaxCurve StartLifetime { get; set; } = 1;
    [Stored] public MinMaxCurve StartSpeed { get; set; }

    /// <summary>The width of a particle in world units; its height follows the sprite's proportions.</summary>
    [Stored] public MinMaxCurve StartSize { get; set; } = 1;

    /// <summary>Factors of <see cref="StartSize"/> for one axis each.</summary>
    [Stored] public MinMaxCurve StartSizeX { get; set; } = 1;
    [Stored] public MinMaxCurve StartSizeY { get; set; } = 1;
    [Stored] public MinMaxCurve StartSizeZ { get; set; } = 1;

    /// <summary>Degrees about z, counter-clockwise on the screen.</summary>
    [Stored] public MinMaxCurve StartRotation { get; set; }
    [Stored] public MinMaxCurve StartRotationX { get; set; }
    [Stored] public MinMaxCurve StartRotationY { get; set; }

    /// <summary>The share of particles that spin the other way round.</summary>
    [Stored] public float FlipRotation { get; set; }

    [Stored] public MinMaxGradient StartColor { get; set; } = Color.White;

    /// <summary>1 pulls down the world's y axis by 9.81 units a second squared.</summary>
    [Stored] public MinMaxCurve GravityModifier { get; set; }

    [Stored] public SimulationSpace SimulationSpace { get; set; }
    [Stored] public Transform? CustomSimulationSpace { get; set; }
    [Stored] public float SimulationSpeed { get; set; } = 1;

    /// <summary>Keeps running when the game's time is slowed or stopped; so do the systems nested in it.</summary>
    [Stored] public bool UseUnscaledTime { get; set; }

    [Stored] public ParticleScaling ScalingMode { get; set; }
    [Stored] public EmitterVelocityMode EmitterVelocityMode { get; set; }

    /// <summary>Emission waits while so many are alive. Memory grows with the particles that really exist.</summary>
    [Stored] public int MaxParticles { get; set => field = Math.Clamp(value, 0, ParticleLimit); } = 1000;

    [Stored] public ParticleStopAction StopAction { get; set; }
    [Stored] public ParticleCulling CullingMode { get; set; }
    [Stored] public ParticleRingBuffer RingBufferMode { get; set; }

    /// <summary>From and to, as shares of a particle's life.</summary>
    [Stored] public Vector2 RingBufferLoopRange { get; set; } = new(0, 1);

    /// <summary>With a seed every playback is the same; without one each is different.</summary>
    [Stored] public uint? RandomSeed { get; set; }

    [Stored] public EmissionModule? Emission { get; set; }
    [Stored] public ShapeModule? Shape { get; set; }
    [Stored] public VelocityOverLifetimeModule? VelocityOverLifetime { get; set; }
    [Stored] public LimitVelocityOverLifetimeModule? LimitVelocityOverLifetime { get; set; }
    [Stored] public InheritVelocityModule? InheritVelocity { get; set; }
    [Stored] public ForceOverLifetimeModule? ForceOverLifetime { get; set; }
    [Stored] public ExternalForcesModule? ExternalForces { get; set; }
    [Stored] public NoiseModule? Noise { get; set; }
    [Stored] public ColorOverLifetimeModule? ColorOverLifetime { get; set; }
    [Stored] public ColorBySpeedModule? ColorBySpeed { get; set; }
    [Stored] public SizeOverLifetimeModule? SizeOverLifetime { get; set; }
    [Stored] public SizeBySpeedModule? SizeBySpeed { get; set; }
    [Stored] public RotationOverLifetimeModule? RotationOverLifetime { get; set; }
    [Stored] public RotationBySpeedModule? RotationBySpeed { get; set; }
    [Stored] public CollisionModule? Collision { get; set; }
    [Stored] public TriggerModule? Trigger { get; set; }
    [Stored] public SubEmittersModule? SubEmitters { get; set; }
    [Stored] public TextureSheetAnimationModule? TextureSheetAnimation { get; set; }
    [Stored] public LightsModule? Lights { get; set; }
    [Stored] public TrailModule? Trails { get; set; }
    [Stored] public CustomDataModule? CustomData { get; set; }

    public IEnumerable<string> Validate()
    {
        if (Emission is { } emission && !(emission.Peak <= ParticleLimit))
            yield return $"emits {emission.Peak} particles a second or at once: write at most {ParticleLimit}";
        if (!(StartLifetime.Peak > 0)) yield return "its particles never live: give it a StartLifetime above 0";
        if (Prewarm && !Loop) yield return "only a looping system can be prewarmed: write Loop=\"yes\", or use StartTime";
        if (SimulationSpace == SimulationSpace.Custom && CustomSimulationSpace is null)
            yield return "simulates in a custom space: name an object as CustomSimulationSpace";
        if (SubEmitters?.Emitters.Any(emitter => emitter.System == this) == true)
            yield return "is its own sub-emitter: name another system";
    }
}
