using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>One live particle. Positions and velocities are in the simulation space of its system.</summary>
public struct Particle
{
    public Vector3 Position;

    /// <summary>What gravity, forces and collisions change.</summary>
    public Vector3 Velocity;

    /// <summary>How it moved in the last step: <see cref="Velocity"/> plus what modules add for one step only.</summary>
    public Vector3 TotalVelocity;

    /// <summary>Degrees about x, y and z.</summary>
    public Vector3 Rotation;

    public Vector3 StartSize;

    /// <summary>Recomputed from <see cref="StartSize"/> in every step.</summary>
    public Vector3 Size;

    public Color StartColor;

    /// <summary>Recomputed from <see cref="StartColor"/> in every step.</summary>
    public Color Color;

    /// <summary>Seconds since its birth.</summary>
    public float Age;

    /// <summary>The age at which it dies.</summary>
    public float Lifetime;

    /// <summary>Age as a share of its lifetime, from 0 to 1.</summary>
    public float Life;

    /// <summary>Source of all the random choices that stay the same during its life.</summary>
    public uint Seed;

    /// <summary>The emitter's velocity at its birth.</summary>
    internal Vector3 BirthVelocity;

    /// <summary>How many its system has emitted before it.</summary>
    internal uint Number;

    /// <summary>The seed of the particle that caused it through a sub-emitter.</summary>
    internal uint Parent;

    /// <summary>Its trail's index plus 1; 0 without a trail.</summary>
    internal int Trail;

    /// <summary>It was inside a trigger collider after the last step.</summary>
    internal bool IsInside;

    /// <summary>It spins the other way round.</summary>
    internal bool IsFlipped;

    /// <summary>Dies in the next step, whatever its age.</summary>
    internal bool IsKilled;

    public readonly float Speed => TotalVelocity.Length();

    /// <summary>Removes it in the next step.</summary>
    public void Kill() => IsKilled = true;

    /// <summary>From 0 to 1; always the same for this particle and purpose.</summary>
    internal readonly float Random(ParticleChoice choice, int axis = 0) =>
        ParticleRandom.Hash(Seed + ((uint)choice * 8 + (uint)axis) * 0x9E3779B9);
}

/// <summary>Keeps the random choices of different modules independent of each other.</summary>
enum ParticleChoice
{
    Gravity,
    Velocity,
    Orbit,
    Force,
    Limit,
    Inherit,
    Noise,
    Field,
    Size,
    Color,
    Spin,
    Frame,
    Collision,
    Trail,
    Light,
    Custom,
    Flip,
    Mesh,
    SubEmitter,
}
