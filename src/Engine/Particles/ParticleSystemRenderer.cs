using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ParticleRenderMode
{
    /// <summary>A quad, turned as <see cref="ParticleSystemRenderer.Alignment"/> says.</summary>
    Billboard,

    /// <summary>A quad whose right side points where the particle goes, and which grows with its speed.</summary>
    Stretch,

    /// <summary>Lies flat in the world's x-z plane.</summary>
    HorizontalBillboard,

    /// <summary>Stands upright in the world and turns to the viewer.</summary>
    VerticalBillboard,
    Mesh,

    /// <summary>Only trails are drawn.</summary>
    None,
}

/// <summary>The axes from which a billboard's or a mesh's rotation starts.</summary>
public enum ParticleAlignment
{
    View,
    World,
    Local,

    /// <summary>Towards the viewer's position rather than parallel to its screen.</summary>
    Facing,

    /// <summary>The particle's z axis points where it goes.</summary>
    Velocity,
}

public enum ParticleSortMode { YoungestInFront, OldestInFront, Distance }

/// <summary>
/// Draws the <see cref="ParticleSystem"/> of its object: for cameras, or for the <see cref="UiParticle"/> on or above it.
/// </summary>
public sealed partial class ParticleSystemRenderer : Renderer
{
    ParticleSystem? _system;
    Bounds _particleBounds;
    int _boundsVersion = -1;

    /// <summary>Without one, particles are plain squares.</summary>
    [Stored] public Sprite? Sprite { get; set; }

    [Stored] public ParticleRenderMode RenderMode { get; set; }
    [Stored] public ParticleAlignment Alignment { get; set; }

    /// <summary>Billboards turn with the camera when it rolls; otherwise they stay upright in the world.</summary>
    [Stored] public bool AllowRoll { get; set; } = true;

    [Stored] public ParticleSortMode SortMode { get; set; }

    /// <summary>Added to the distance by which the whole system is sorted; negative draws it in front.</summary>
    [Stored] public float SortingFudge { get; set; }

    /// <summary>The point that lies at the particle's position, from its middle, in particle sizes.</summary>
    [Stored] public Vector3 Pivot { get; set; }

    /// <summary>The share of particles that are mirrored, for each axis.</summary>
    [Stored] public Vector3 Flip { get; set; }

    /// <summary>The least width of a quad, as a share of the view's height.</summary>
    [Stored] public float MinParticleSize { get; set; }

    /// <summary>The greatest width of a quad, as a share of the view's height, so that one near the camera doesn't fill it.</summary>
    [Stored] public float MaxParticleSize { get; set; } = 2;

    /// <summary>A stretched particle's length at rest, in particle sizes.</summary>
    [Stored] public float LengthScale { get; set; } = 1;

    /// <summary>Seconds of its own path that a stretched particle covers besides.</summary>
    [Stored] public float VelocityScale { get; set; } = 0.05f;

    /// <summary>Seconds of the main camera's path that stretch it as well: rain seen from a train.</summary>
    [Stored] public float CameraVelocityScale { get; set; }

    /// <summary>Each particle shows one of them in <see cref="ParticleRenderMode.Mesh"/>, with a draw call of its own.</summary>
    [Stored] public Mesh[] Meshes { get; set; } = [];

    /// <summary>Without one, trails use the particles' material.</summary>
    [Stored] public Material? TrailMaterial { get; set; }

    /// <summary>Runs along a trail from its head at the left; without one trails are plain colour.</summary>
    [Stored] public Sprite? TrailSprite { get; set; }

    public override Bounds Bounds
    {
        get
        {
            if (System is not { IsRunning: true } system) return new(Transform.Position, default);
            // The emitter may have moved while the system was paused.
            system.Space.Update(system);
            var bounds = new Bounds(Transform.Position, default);
            if (system.Space.Host is not null) return bounds;
            if (system.ParticleCount > 0) bounds = bounds.Union(ParticleBounds(system).Transform(system.Space.ToWorld));
            if (system.Trails is { HasPoints: true } trails) bounds = bounds.Union(trails.Bounds().Transform(trails.ToWorld(system.Space)));
            return bounds;
        }
    }

    protected internal override float SortBias => SortingFudge;

    internal ParticleSystem? System => _system = _system.Live() ?? Get<ParticleSystem>();

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (System is { IsRunning: true, Space.Host: null } system)
            new ParticlePainter(this, system, queue, queue.View.Eye, Matrix4x4.Identity, Color.White).Paint(material);
    }

    /// <summary>In the simulation space, and generous: it allows for any rotation, stretch and the glow around a sprite.</summary>
    Bounds ParticleBounds(ParticleSystem system)
    {
        if (_boundsVersion == system.Version) return _particleBounds;
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        var (size, velocity) = (Vector3.Zero, Vector3.Zero);
        foreach (ref readonly var particle in system.Particles)
        {
            (min, max) = (Vector3.MinNative(min, particle.Position), Vector3.MaxNative(max, particle.Position));
            size = Vector3.MaxNative(size, Vector3.Abs(particle.Size));
            velocity = Vector3.MaxNative(velocity, Vector3.Abs(particle.TotalVelocity));
        }
        float reach = Math.Max(size.X, Math.Max(size.Y, size.Z)) * (ShapeReach(system) + Pivot.Length());
        if (RenderMode == ParticleRenderMode.Stretch)
            reach = reach * Math.Max(LengthScale, 1) + velocity.Length() * Math.Abs(VelocityScale);
        _boundsVersion = system.Version;
        return _particleBounds = Bounds.FromMinMax(min - new Vector3(reach), max + new Vector3(reach));
    }

    /// <summary>How far a particle of size 1 reaches from its middle.</summary>
    float ShapeReach(ParticleSystem system)
    {
        var sheet = system.TextureSheetAnimation;
        float reach = ReachOf(Sprite) * Math.Max(sheet?.NumTilesX ?? 1, 1);
        foreach (var frame in sheet?.Sprites ?? []) reach = Math.Max(reach, ReachOf(frame));
        foreach (var mesh in Meshes) reach = Math.Max(reach, mesh.Bounds.Center.Length() + mesh.Bounds.Extents.Length());
        return reach;

        static float ReachOf(Sprite? sprite) =>
            sprite is null ? MathF.Sqrt(0.5f) : Vector2.Max(sprite.Size, sprite.NaturalSize).Length() / sprite.NaturalSize.X / 2;
    }
}
