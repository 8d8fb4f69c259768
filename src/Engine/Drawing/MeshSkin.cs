using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How bones move the vertices of a mesh.</summary>
public sealed class MeshSkin
{
    /// <summary>What fits into the uniforms that every OpenGL 3.3 driver offers.</summary>
    public const int MaxBones = 64;

    readonly Bounds?[] _boneBounds;

    public MeshSkin(MeshVertex[] vertices, BoneWeight[] weights, Matrix4x4[] bindposes)
    {
        if (bindposes.Length is 0 or > MaxBones) throw new ArgumentException($"A skin has 1 to {MaxBones} bones, not {bindposes.Length}");
        if (weights.Length != vertices.Length) throw new ArgumentException($"{weights.Length} bone weights for {vertices.Length} vertices");
        (Weights, Bindposes) = (weights, bindposes);
        _boneBounds = new Bounds?[bindposes.Length];
        for (int i = 0; i < weights.Length; i++)
        {
            for (int part = 0; part < 4; part++)
            {
                int bone = weights[i].Bone(part);
                if ((uint)bone >= (uint)bindposes.Length)
                    throw new ArgumentException($"Vertex {i} names bone {bone} of {bindposes.Length}");
                if (weights[i].Weights[part] < 0.02f) continue;
                var point = new Bounds(vertices[i].Position, default);
                _boneBounds[bone] = _boneBounds[bone]?.Union(point) ?? point;
            }
        }
    }

    /// <summary>One for each vertex.</summary>
    public BoneWeight[] Weights { get; }

    /// <summary>For each bone, the matrix from the mesh's space to the bone's space in the rest pose.</summary>
    public Matrix4x4[] Bindposes { get; }

    /// <summary>The box, in the mesh's space, around the vertices that a bone moves; null when it moves none.</summary>
    public Bounds? BoundsOf(int bone) => _boneBounds[bone];
}
