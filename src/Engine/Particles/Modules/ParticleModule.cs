using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// An optional feature of a <see cref="ParticleSystem"/>; it belongs to one system. Written as an attribute in content, the text sets
/// the module's first member: <c>SizeOverLifetime="0:1 1:0"</c>.
/// </summary>
public abstract partial class ParticleModule
{
    [Stored] public bool Enabled { get; set; } = true;

    /// <summary>Runs once a step over all particles; modules that only act at birth or when drawing leave it empty.</summary>
    internal virtual void Update(Span<Particle> particles, in ParticleStep step) { }
}

static class ParticleModules
{
    /// <summary>Updates a module that is present and enabled.</summary>
    public static void Run(this ParticleModule? module, Span<Particle> particles, in ParticleStep step)
    {
        if (module is { Enabled: true }) module.Update(particles, step);
    }
}
