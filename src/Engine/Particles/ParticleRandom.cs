using System.Numerics;
using System.Runtime.CompilerServices;

namespace Kelvarin.Engine;

/// <summary>
/// The random source of one particle system. It is separate from the world's, so that effects never change a seeded game.
/// </summary>
sealed class ParticleRandom
{
    uint _state;

    public void Seed(uint seed) => _state = Mix(seed);

    public uint NextSeed() => Mix(_state += 0x9E3779B9);

    /// <summary>From 0 up to, but not including, 1.</summary>
    public float Next() => Hash(_state += 0x9E3779B9);

    /// <summary>A point in the cube from -1 to 1.</summary>
    public Vector3 InCube() => new Vector3(Next(), Next(), Next()) * 2 - Vector3.One;

    public Vector3 Direction()
    {
        float z = Next() * 2 - 1;
        var (sin, cos) = MathF.SinCos(Next() * MathF.Tau);
        return new(new Vector2(cos, sin) * MathF.Sqrt(1 - z * z), z);
    }

    /// <summary>Maps any number evenly to the range from 0 up to 1.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static float Hash(uint value) => (int)(Mix(value) >> 8) * (1f / (1 << 24));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static uint Mix(uint value)
    {
        value = (value ^ value >> 16) * 0x7FEB352D;
        value = (value ^ value >> 15) * 0x846CA68B;
        return value ^ value >> 16;
    }
}
