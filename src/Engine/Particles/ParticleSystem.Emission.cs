using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

// The birth of particles.
partial class ParticleSystem
{
    float _emissionCarry;
    uint _emitted;
    bool _hasLoggedRate;

    /// <summary>Emits particles at once, whether it is playing or not. Those beyond <see cref="MaxParticles"/> are left out.</summary>
    public void Emit(int count) => Emit(count, null, ParticleInheritance.None);

    /// <summary>Emits as if the emitter stood at a point of the scene: one system can serve the hits of a whole level.</summary>
    public void EmitAt(Vector3 position, int count)
    {
        var host = Object.GetInParents<UiParticle>();
        var inWorld = host is null ? position : Vector3.Transform(position, ParticleSpace.Inverse(host.ParticlesToScene));
        Emit(count, inWorld, ParticleInheritance.None);
    }

    internal void Emit(float count, Vector3? position, in ParticleInheritance inherited)
    {
        if (!IsRunning || count < 1) return;
        if (!IsEmitting && ParticleCount == 0) Random.Seed(RandomSeed ?? World.Part<ParticleWorld>().NextSeed());
        Space.Update(this);
        var step = new ParticleStep(this, 0) { EmitterLag = position is { } at ? Space.EmitterPosition - at : default };
        Spawn(count, step, inherited, isSpread: false);
    }

    void RunTimeline(in ParticleStep step)
    {
        float seconds = step.Seconds;
        if (_delay > 0)
        {
            (seconds, _delay) = (seconds - _delay, _delay - seconds);
            if (seconds <= 0) return;
        }
        var emission = Emission is { Enabled: true } ? Emission : null;
        float emitting = Loop ? seconds : Math.Min(seconds, Duration - Time);
        if (emission is not null)
        {
            float due = _emissionCarry + emission.Flow(step.Progress, emitting, step.EmitterTravel.Length(), Random);
            float bursts = emission.BurstsBetween(Time, Time + emitting, Loop ? Duration : 0, Random);
            _emissionCarry = float.IsFinite(due) ? due % 1 : 0;
            // Local particles travel with the emitter, so its path doesn't concern them.
            var birth = SimulationSpace == SimulationSpace.Local ? step with { EmitterTravel = default, EmitterLag = default } : step;
            Spawn(due, birth, ParticleInheritance.None, isSpread: true);
            Spawn(bursts, birth, ParticleInheritance.None, isSpread: false);
        }
        Time = Loop ? (Time + seconds) % Duration : Math.Min(Time + seconds, Duration);
        if (Time >= Duration) IsEmitting = false;
    }

    /// <param name="isSpread">The births lie evenly over the step's time and the emitter's path, instead of at their end.</param>
    void Spawn(float wanted, in ParticleStep step, in ParticleInheritance inherited, bool isSpread)
    {
        int count = MakeRoom(wanted);
        if (count == 0) return;
        Version++;
        int first = ParticleCount;
        for (int i = 0; i < count; i++)
        {
            float early = isSpread ? (count - 0.5f - i) / count : 0;
            ref var particle = ref _particles[ParticleCount];
            if (!TryStart(ref particle, (i + 0.5f) / count, step, inherited)) continue;
            particle.Position -= Vector3.TransformNormal(step.EmitterLag + step.EmitterTravel * early, Space.FromWorld);
            particle.Age = Math.Min(early * step.Seconds, particle.Lifetime);
            particle.Life = particle.Age / particle.Lifetime;
            particle.Position += particle.Velocity * particle.Age;
            ParticleCount++;
        }
        UpdateLooks(Particles[first..], step);
    }

    /// <summary>How many of the wanted particles may be born; the array has room for them afterwards.</summary>
    int MakeRoom(float wanted)
    {
        if (!(wanted <= ParticleLimit) && !_hasLoggedRate)
        {
            _hasLoggedRate = true;
            Log.Warning($"{this} was asked for {wanted} particles at once; it keeps at most {MaxParticles}. Check its emission rate");
        }
        if (!(wanted >= 1)) return 0;
        int count = (int)Math.Min(wanted, MaxParticles);
        // A replaced particle of a looping ring buffer stays for the rest of its life.
        int capacity = RingBufferMode == ParticleRingBuffer.LoopUntilReplaced ? MaxParticles * 2 : MaxParticles;
        int excess = ParticleCount + count - capacity;
        if (excess > 0 && RingBufferMode == ParticleRingBuffer.Disabled) count = Math.Max(count - excess, 0);
        else if (excess > 0)
        {
            Particles[excess..].CopyTo(_particles);
            ParticleCount -= excess;
        }
        int needed = ParticleCount + count;
        if (needed > _particles.Length) Array.Resize(ref _particles, Math.Clamp(needed * 2, needed, Math.Max(capacity, needed)));
        return count;
    }

    /// <param name="turn">Its place among those born together, from 0 to 1.</param>
    bool TryStart(ref Particle particle, float turn, in ParticleStep step, in ParticleInheritance inherited)
    {
        var start = new ShapePoint(default, Vector3.UnitY);
        var shape = Shape is { Enabled: true } ? Shape : null;
        if (shape is not null && !shape.TrySample(this, turn, out start)) return false;

        float progress = step.Progress;
        var toSimulation = Space.FromEmitter;
        var size = new Vector3(Draw(StartSizeX), Draw(StartSizeY), Draw(StartSizeZ)) * Draw(StartSize);
        particle = new Particle
        {
            Position = Vector3.Transform(start.Position * Space.ShapeScale, toSimulation),
            Velocity = Vector3.TransformNormal(start.Direction, toSimulation) * Draw(StartSpeed),
            Rotation = new(Draw(StartRotationX), Draw(StartRotationY), Draw(StartRotation)),
            StartSize = size * inherited.Size * ParticleSpace.ScaleOf(toSimulation),
            StartColor = StartColor.At(progress, Random.Next()) * start.Color * inherited.Color,
            Lifetime = Draw(StartLifetime) * inherited.Lifetime,
            Seed = Random.NextSeed(),
            BirthVelocity = step.EmitterVelocity + Vector3.TransformNormal(inherited.Velocity, Space.FromWorld),
            Number = _emitted++,
            Parent = inherited.Parent,
            IsFlipped = Random.Next() < FlipRotation,
        };
        if (particle.IsFlipped) particle.Rotation = -particle.Rotation;
        particle.Rotation += inherited.Rotation;
        if (shape is { AlignToDirection: true }) particle.Rotation += AnglesAlong(Vector3.TransformNormal(start.Direction, toSimulation));
        (particle.TotalVelocity, particle.Size, particle.Color) = (particle.Velocity, particle.StartSize, particle.StartColor);
        return particle.Lifetime > 0;

        float Draw(in MinMaxCurve value) => value.At(progress, Random.Next());
    }

    /// <summary>The rotation that points a particle's x axis along a direction.</summary>
    static Vector3 AnglesAlong(Vector3 direction) => Math.Abs(direction.Z) < 0.0001f
        ? new(0, 0, float.RadiansToDegrees(MathF.Atan2(direction.Y, direction.X)))
        : Angles.FromRotation(Angles.FromTo(Vector3.UnitX, direction));
}

/// <summary>What particles of a sub-emitter take from the particle that causes them. The velocity is in the world.</summary>
readonly record struct ParticleInheritance(Color Color, Vector3 Size, Vector3 Rotation, float Lifetime, Vector3 Velocity, uint Parent)
{
    public static readonly ParticleInheritance None = new(Color.White, Vector3.One, default, 1, default, 0);
}
