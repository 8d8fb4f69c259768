using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>
/// The spaces of one system in one frame. "World" is the scene for a system that cameras draw, and the canvas measured in particle
/// units for one that a <see cref="UiParticle"/> draws.
/// </summary>
sealed class ParticleSpace
{
    Matrix4x4 _worldAxes = Matrix4x4.Identity;

    /// <summary>The graphic that draws the system, if any.</summary>
    public UiParticle? Host { get; private set; }

    /// <summary>From the simulation space to the world.</summary>
    public Matrix4x4 ToWorld { get; private set; } = Matrix4x4.Identity;

    public Matrix4x4 FromWorld { get; private set; } = Matrix4x4.Identity;

    /// <summary>From the emitter's space to the simulation space.</summary>
    public Matrix4x4 FromEmitter { get; private set; } = Matrix4x4.Identity;

    public Vector3 EmitterPosition { get; private set; }

    /// <summary>Applies to start positions only.</summary>
    public Vector3 ShapeScale { get; private set; } = Vector3.One;

    /// <summary>From the simulation space to the space of the scene's objects.</summary>
    public Matrix4x4 ToScene => Host is { IsDestroyed: false } host ? ToWorld * host.ParticlesToScene : ToWorld;

    /// <summary>How much a matrix enlarges things, judged by its first two axes.</summary>
    public static float ScaleOf(in Matrix4x4 matrix) => (matrix.X.Length() + matrix.Y.Length()) / 2;

    /// <summary>The identity for a matrix that flattens everything.</summary>
    public static Matrix4x4 Inverse(in Matrix4x4 matrix) => Matrix4x4.Invert(matrix, out var inverse) ? inverse : Matrix4x4.Identity;

    public void Update(ParticleSystem system)
    {
        Host = system.Object.GetInParents<UiParticle>();
        var emitter = PlaceOf(system.Transform);
        bool scalesShape = system.ScalingMode == ParticleScaling.Shape;
        ShapeScale = scalesShape ? new(emitter.X.Length(), emitter.Y.Length(), emitter.Z.Length()) : Vector3.One;
        if (scalesShape) emitter = Unscaled(emitter);
        if (system.ScalingMode == ParticleScaling.Local) emitter = Matrix4x4.CreateScale(system.Transform.LocalScale) * Unscaled(emitter);

        bool isLocal = system.SimulationSpace == SimulationSpace.Local;
        var custom = system.SimulationSpace == SimulationSpace.Custom ? system.CustomSimulationSpace.Live() : null;
        ToWorld = isLocal ? emitter : custom is null ? Matrix4x4.Identity : PlaceOf(custom);
        FromWorld = Inverse(ToWorld);
        FromEmitter = isLocal ? Matrix4x4.Identity : emitter * FromWorld;
        EmitterPosition = emitter.Translation;
        _worldAxes = Inverse(Unscaled(ToWorld));
    }

    /// <summary>Turns directions of the given space into the simulation space.</summary>
    public Matrix4x4 Axes(SimulationSpace space) => space switch
    {
        SimulationSpace.Local => FromEmitter,
        SimulationSpace.World => _worldAxes,
        _ => Matrix4x4.Identity,
    };

    /// <summary>From an object's space to the world.</summary>
    public Matrix4x4 PlaceOf(Transform transform) => Host?.PlaceOf(transform) ?? transform.ToWorld;

    public static Matrix4x4 Unscaled(Matrix4x4 matrix)
    {
        (matrix.X, matrix.Y, matrix.Z) = (Unit(matrix.X), Unit(matrix.Y), Unit(matrix.Z));
        return matrix;

        static Vector4 Unit(Vector4 axis) => axis == Vector4.Zero ? axis : Vector4.Normalize(axis);
    }
}

static class ParticleVectors
{
    /// <summary>The vector with length 1, or the fallback if it has no length.</summary>
    public static Vector3 DirectionOr(this Vector3 vector, Vector3 fallback) =>
        vector.LengthSquared() is > 1e-12f and var squared ? vector / MathF.Sqrt(squared) : fallback;
}
