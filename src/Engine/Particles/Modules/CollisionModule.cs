using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What particles bounce off besides planes.</summary>
public enum ParticleCollisionType
{
    Planes,

    /// <summary>The colliders of the 3D physics; each particle costs a query a step.</summary>
    World3D,

    /// <summary>The colliders of the 2D physics; each particle costs a query a step.</summary>
    World2D,
}

/// <summary>Lets particles bounce. Each is tested along its whole path of the step, so fast ones don't pass through walls.</summary>
public sealed partial class CollisionModule : ParticleModule
{
    /// <summary>The gap that is left between a particle and what it hit, so that the next step starts outside.</summary>
    const float Skin = 0.001f;

    /// <summary>Endless planes through these objects, facing along their y axes.</summary>
    [Stored] public Transform[] Planes { get; set; } = [];

    [Stored] public ParticleCollisionType Type { get; set; }

    /// <summary>One bit for each layer whose colliders count.</summary>
    [Stored] public int CollidesWith { get; set; } = -1;

    /// <summary>Off: particles pass through colliders that belong to a body.</summary>
    [Stored] public bool EnableDynamicColliders { get; set; } = true;

    /// <summary>The share of the speed into the surface that comes back.</summary>
    [Stored] public MinMaxCurve Bounce { get; set; } = 0.5f;

    /// <summary>The share of the remaining speed that a hit takes.</summary>
    [Stored] public MinMaxCurve Dampen { get; set; }

    /// <summary>The share of its lifetime that a hit takes; 1 kills the particle.</summary>
    [Stored] public MinMaxCurve LifetimeLoss { get; set; }

    /// <summary>A particle dies if its speed after a hit is below the first or above the second.</summary>
    [Stored] public float MinKillSpeed { get; set; }
    [Stored] public float MaxKillSpeed { get; set; } = 10_000;

    /// <summary>Scales the ball that stands for a particle; at 1 it is as wide as the particle.</summary>
    [Stored] public float RadiusScale { get; set; } = 1;

    /// <summary>The impulse that a hit gives a body.</summary>
    [Stored] public float ColliderForce { get; set; }

    [Stored] public bool MultiplyColliderForceByCollisionAngle { get; set; } = true;
    [Stored] public bool MultiplyColliderForceByParticleSpeed { get; set; }
    [Stored] public bool MultiplyColliderForceByParticleSize { get; set; }

    /// <summary>Fires <see cref="ParticleSystem.Collided"/>.</summary>
    [Stored] public bool SendCollisionMessages { get; set; }

    internal override void Update(Span<Particle> particles, in ParticleStep step)
    {
        var scene = new SceneMapping(step.Space.ToScene);
        foreach (var plane in Planes)
            if (plane is { IsDestroyed: false }) HitPlane(plane, particles, step, scene);
        if (Type != ParticleCollisionType.Planes) HitColliders(particles, step, scene);
    }

    void HitPlane(Transform plane, Span<Particle> particles, in ParticleStep step, in SceneMapping scene)
    {
        var place = step.Space.PlaceOf(plane) * step.Space.FromWorld;
        var normal = place.Y.AsVector3().DirectionOr(Vector3.UnitY);
        foreach (ref var particle in particles)
        {
            float radius = RadiusOf(particle);
            float height = Vector3.Dot(particle.Position - place.Translation, normal);
            float approach = -Vector3.Dot(particle.TotalVelocity, normal) * step.Seconds;
            // One that was behind the plane before this step stays there.
            if (height >= radius || approach <= 0 || height + approach < 0) continue;
            particle.Position += normal * (radius - height + Skin);
            Rebound(ref particle, plane, normal, step.System, scene);
        }
    }

    void HitColliders(Span<Particle> particles, in ParticleStep step, in SceneMapping scene)
    {
        foreach (ref var particle in particles)
        {
            var path = Vector3.TransformNormal(particle.TotalVelocity * step.Seconds, scene.To);
            var from = Vector3.Transform(particle.Position, scene.To) - path;
            float radius = RadiusOf(particle) * scene.Scale;
            // A ray that reaches a radius further: a cast ball would miss whatever it touches already, as a resting or growing one does.
            var direction = path.DirectionOr(default);
            if (!ParticlePhysics.Raycast(step.System.World, Type, from, path + direction * radius, CollidesWith, out var hit)) continue;
            var body = ParticlePhysics.BodyOf(hit.Collider);
            if (body is not null && !EnableDynamicColliders) continue;

            if (body is not null && ColliderForce != 0) ParticlePhysics.Push(body, direction * ImpulseOf(particle, direction, hit.Normal));
            var outside = Vector3.Distance(from, hit.Point) < radius ? from : hit.Point - direction * (radius + Skin * scene.Scale);
            particle.Position = Vector3.Transform(outside, scene.From);
            Rebound(ref particle, hit.Collider, Vector3.TransformNormal(hit.Normal, scene.From).DirectionOr(default), step.System, scene);
        }
    }

    float RadiusOf(in Particle particle) => Math.Abs(particle.Size.X) / 2 * RadiusScale;

    float ImpulseOf(in Particle particle, Vector3 direction, Vector3 normal) => ColliderForce
        * (MultiplyColliderForceByCollisionAngle ? Math.Abs(Vector3.Dot(direction, normal)) : 1)
        * (MultiplyColliderForceByParticleSpeed ? particle.Speed : 1)
        * (MultiplyColliderForceByParticleSize ? Math.Abs(particle.Size.X) : 1);

    void Rebound(ref Particle particle, Component other, Vector3 normal, ParticleSystem system, in SceneMapping scene)
    {
        var hit = new ParticleHit(
            other,
            Vector3.Transform(particle.Position - normal * RadiusOf(particle), scene.To),
            Vector3.TransformNormal(normal, scene.To).DirectionOr(default),
            Vector3.TransformNormal(particle.TotalVelocity, scene.To));

        float life = particle.Life, random = particle.Random(ParticleChoice.Collision);
        float inward = Math.Min(Vector3.Dot(particle.Velocity, normal), 0);
        var velocity = (particle.Velocity - normal * inward * (1 + Bounce.At(life, random))) * (1 - Dampen.At(life, random));
        particle.Velocity = particle.TotalVelocity = velocity;
        particle.Age += particle.Lifetime * LifetimeLoss.At(life, random);
        if (particle.Age >= particle.Lifetime || particle.Speed < MinKillSpeed || particle.Speed > MaxKillSpeed) particle.Kill();
        system.Report(ParticleEventKind.Collision, particle, hit);
    }

    /// <summary>Between the simulation space and the scene.</summary>
    readonly struct SceneMapping(Matrix4x4 toScene)
    {
        public readonly Matrix4x4 To = toScene, From = ParticleSpace.Inverse(toScene);
        public readonly float Scale = ParticleSpace.ScaleOf(toScene);
    }
}
