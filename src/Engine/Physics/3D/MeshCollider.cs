using System.Numerics;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// The triangles of a mesh, which block from their front side only, or their convex hull. Moving it without a body or scaling it
/// rebuilds every triangle.
/// </summary>
public sealed partial class MeshCollider : Collider3D
{
    [Stored] public Mesh? Mesh { get; set => Change(ref field, value); }

    /// <summary>Uses the hull. Triggers and colliders of dynamic bodies always do, because they need an inside.</summary>
    [Stored] public bool IsConvex { get; set => Change(ref field, value); }

    private protected override void BuildShapes(in Matrix4x4 placement)
    {
        if (Mesh is not { Triangles.Length: > 0 } mesh) return;
        var points = new Vector3[mesh.Vertices.Length];
        for (int i = 0; i < points.Length; i++) points[i] = Vector3.Transform(mesh.Vertices[i].Position, placement);
        if (!Array.TrueForAll(points, Pose.IsValid)) return;

        if (IsConvex || IsTrigger || AttachedBody?.Motion == BodyType.Dynamic)
        {
            Convex.SetHull([.. points.Distinct()]);
            AddConvex();
        }
        else AddTriangles(points, mesh.Triangles, isMirrored: placement.GetDeterminant() < 0);
    }

    void AddTriangles(Vector3[] points, int[] indices, bool isMirrored)
    {
        var triangles = new List<JTriangle>();
        for (int i = 0; i < indices.Length; i += 3)
        {
            var a = points[indices[i]];
            var b = points[indices[i + (isMirrored ? 2 : 1)]];
            var c = points[indices[i + (isMirrored ? 1 : 2)]];
            if (Vector3.Cross(b - a, c - a).LengthSquared() > 1e-10f) triangles.Add(new JTriangle(a, b, c));
        }
        if (triangles.Count == 0) return;
        var welded = new TriangleMesh(triangles, ignoreDegenerated: true);
        for (int i = 0; i < welded.Indices.Length; i++) Shapes.Add(new MeshTriangle(this, welded, i));
    }

    private protected override void DrawOutline(Gizmos gizmos)
    {
        if (Mesh is not { } mesh) return;
        gizmos.Matrix = Transform.ToWorld;
        // The edges of a dense mesh would hide it.
        if (mesh.Triangles.Length > 300) gizmos.Color = gizmos.Color with { A = 0.12f };
        Vector3 Corner(int index) => mesh.Vertices[mesh.Triangles[index]].Position;
        for (int i = 0; i < mesh.Triangles.Length; i += 3) gizmos.Polyline([Corner(i), Corner(i + 1), Corner(i + 2)], closed: true);
    }
}
