using System.Numerics;

namespace Kelvarin.Engine;

/// <summary>What particles need of the 2D and the 3D physics, in one form for both.</summary>
static class ParticlePhysics
{
    public readonly record struct Hit(Collider Collider, Vector3 Point, Vector3 Normal);

    /// <summary>The first solid collider on a path. A 2D hit keeps the depth of the path's start.</summary>
    public static bool Raycast(World world, ParticleCollisionType type, Vector3 from, Vector3 path, int mask, out Hit hit)
    {
        bool isHit;
        if (type == ParticleCollisionType.World3D)
        {
            isHit = world.Part<Physics3D>().Raycast(from, path, path.Length(), out var solid, mask, triggers: false);
            hit = new(solid.Collider, solid.Point, solid.Normal);
            return isHit;
        }
        var flatPath = path.AsVector2();
        isHit = world.Part<Physics2D>().Raycast(from.AsVector2(), flatPath, flatPath.Length(), out var flat, mask, triggers: false);
        hit = new(flat.Collider, new(flat.Point, from.Z), new(flat.Normal, 0));
        return isHit;
    }

    public static PhysicsBody? BodyOf(Collider collider) => collider.AttachedBody;

    public static void Push(PhysicsBody body, Vector3 impulse)
    {
        (body as Body3D)?.AddForce(impulse, ForceMode.Impulse);
        (body as Body2D)?.AddForce(impulse.AsVector2(), ForceMode.Impulse);
    }

    /// <summary>Null if there is no body on or above the object.</summary>
    public static Vector3? BodyVelocity(SceneObject at) => at.GetInParents<PhysicsBody>() switch
    {
        Body3D body => body.Velocity,
        Body2D body => new Vector3(body.Velocity, 0),
        _ => null,
    };
}
