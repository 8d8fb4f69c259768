using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Wind, attraction or a vortex for the particles of systems with an <see cref="ExternalForcesModule"/>.
/// Strengths are accelerations in world units a second squared.
/// </summary>
public sealed partial class ParticleForceField : Component
{
    /// <summary>The field fades out towards this distance; 0 reaches everywhere at full strength.</summary>
    [Stored] public float Range { get; set; }

    /// <summary>Along the field's own axes.</summary>
    [Stored] public Vector3 Wind { get; set; }

    /// <summary>Towards the field's position; negative pushes away.</summary>
    [Stored] public float Attraction { get; set; }

    /// <summary>Around the field's z axis, counter-clockwise.</summary>
    [Stored] public float Vortex { get; set; }

    /// <summary>The share of its speed that a particle loses in a second.</summary>
    [Stored] public float Drag { get; set; }

    /// <summary>Takes and returns vectors of the field's own space.</summary>
    internal Vector3 AccelerationAt(Vector3 position, Vector3 velocity)
    {
        float strength = Range > 0 ? 1 - position.Length() / Range : 1;
        if (strength <= 0) return default;
        var outward = position.DirectionOr(default);
        return (Wind - outward * Attraction + Vector3.Cross(Vector3.UnitZ, outward) * Vortex - velocity * Drag) * strength;
    }

    protected override void OnEnable() => World.Part<ParticleWorld>().ForceFields.Add(this);
    protected override void OnDisable() => World.Part<ParticleWorld>().ForceFields.Remove(this);
}
