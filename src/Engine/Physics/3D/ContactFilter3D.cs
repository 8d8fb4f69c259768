using System.Numerics;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Kelvarin.Engine;

/// <summary>Sits in the 3D solver's collision detection: applies layers and materials, refines contacts and reports them.</summary>
sealed class ContactFilter3D(Physics3D physics) : IBroadPhaseFilter, INarrowPhaseFilter
{
    /// <summary>Units a second at which overlapping dynamic bodies are pushed apart.</summary>
    const float SeparationSpeed = 3;

    const float SlidingSpeed = 0.1f;
    const float GoldenAngle = 2.39996f;

    readonly TriangleEdgeCollisionFilter _innerEdges = new();

    /// <summary>The length of the solver's present call.</summary>
    public float Seconds { get; set; }

    /// <summary>The fraction of the step that has passed.</summary>
    public float Time { get; set; }

    public bool Filter(IDynamicTreeProxy proxyA, IDynamicTreeProxy proxyB)
    {
        var a = ((IColliderShape)proxyA).Collider;
        var b = ((IColliderShape)proxyB).Collider;
        return !a.IsTrigger && !b.IsTrigger && physics.CanTouch(a, b);
    }

    public bool Filter(
        RigidBodyShape shapeA, RigidBodyShape shapeB, ref JVector pointA, ref JVector pointB, ref JVector normal, ref float penetration)
    {
        if (!_innerEdges.Filter(shapeA, shapeB, ref pointA, ref pointB, ref normal, ref penetration)) return false;
        if (shapeA is ConvexShape { HasSimpleCore: true } first && shapeB is ConvexShape { HasSimpleCore: true } second)
            RefineSphere(first, second, ref pointA, ref pointB, ref normal);
        else if (shapeA is MeshTriangle face && shapeB is ConvexShape { IsSphere: true } ball)
            RefineFace(face, ball, 1, ref pointA, ref pointB, ref normal);
        else if (shapeB is MeshTriangle otherFace && shapeA is ConvexShape { IsSphere: true } otherBall)
            RefineFace(otherFace, otherBall, -1, ref pointB, ref pointA, ref normal);
        if (!(normal.LengthSquared() > 0.5f) || !Pose.IsValid(pointA - pointB)) return false;

        var (bodyA, bodyB) = (shapeA.RigidBody, shapeB.RigidBody);
        if (bodyA.MotionType == MotionType.Dynamic && bodyB.MotionType == MotionType.Dynamic) LimitDepth(ref pointA, ref pointB, normal);

        var a = ((IColliderShape)shapeA).Collider;
        var b = ((IColliderShape)shapeB).Collider;
        var materialA = a.Material ?? PhysicsMaterial.Default;
        var materialB = b.Material ?? PhysicsMaterial.Default;
        bool isSliding = Vector3.Cross(VelocityAt(bodyB, pointB) - VelocityAt(bodyA, pointA), normal).Length() > SlidingSpeed;
        // The solver knows one material for each body, so the pair's record is created here, before it gets its first contact.
        physics.Solver.GetOrCreateArbiter(shapeA.ShapeId, shapeB.ShapeId, bodyA, bodyB, out var arbiter);
        arbiter.Handle.Data.Friction = materialA.FrictionWith(materialB, isSliding);
        arbiter.Handle.Data.Restitution = materialA.BouncinessWith(materialB);
        physics.Contacts.Touch(a, b, Time, (pointA + pointB) * 0.5f, normal);
        return true;
    }

    /// <summary>Replaces the solver's estimate by the exact contact of a sphere, so that a ball rolls and bounces straight.</summary>
    static void RefineSphere(ConvexShape a, ConvexShape b, ref JVector pointA, ref JVector pointB, ref JVector normal)
    {
        if (!a.IsSphere && !b.IsSphere) return;
        var center = (a.IsSphere ? a : b).ClosestCorePoint(default);
        var coreA = a.ClosestCorePoint(center);
        var coreB = b.ClosestCorePoint(center);
        float distance = Vector3.Distance(coreA, coreB);
        if (distance > 1e-3f) normal = (coreB - coreA) / distance;
        else if (a.IsSphere && b.IsSphere)
        {
            // Balls at one point part sideways, each pair in a direction of its own; upwards they would climb on each other.
            var (sin, cos) = MathF.SinCos((a.Collider.Id + 7 * b.Collider.Id) % 1024 * GoldenAngle);
            normal = new JVector(cos, 0, sin);
        }
        else return;
        pointA = coreA + (Vector3)normal * a.Radius;
        pointB = coreB - (Vector3)normal * b.Radius;
    }

    /// <summary>
    /// The solver removes a share of the depth in each call, however short, which would shoot deeply overlapping bodies apart.
    /// </summary>
    void LimitDepth(ref JVector pointA, ref JVector pointB, JVector normal)
    {
        float allowed = ContactData.Contact.AllowedPenetration + SeparationSpeed * Seconds / ContactData.Contact.BiasFactor;
        float excess = JVector.Dot(pointA - pointB, normal) - allowed;
        if (excess <= 0) return;
        pointA -= normal * (excess / 2);
        pointB += normal * (excess / 2);
    }

    /// <summary>The same as <see cref="RefineSphere"/> for a sphere whose centre lies over a triangle's front.</summary>
    static void RefineFace(MeshTriangle face, ConvexShape ball, float sign, ref JVector onFace, ref JVector onBall, ref JVector normal)
    {
        face.GetWorldVertices(out var a, out var b, out var c);
        JVector center = ball.ClosestCorePoint(default);
        var up = JVector.Normalize(JVector.Cross(b - a, c - a));
        bool IsInside(JVector from, JVector to) => JVector.Dot(JVector.Cross(to - from, center - from), up) >= 0;
        float height = JVector.Dot(center - a, up);
        if (height <= 0 || !IsInside(a, b) || !IsInside(b, c) || !IsInside(c, a)) return;
        onFace = center - up * height;
        onBall = center - up * ball.Radius;
        normal = up * sign;
    }

    static Vector3 VelocityAt(RigidBody body, JVector point) => body.Velocity + JVector.Cross(body.AngularVelocity, point - body.Position);
}
