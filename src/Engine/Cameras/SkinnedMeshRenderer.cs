using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Draws a mesh that follows bones. The bones are ordinary objects, so animators and code move them. The vertices of a bone that is
/// missing or destroyed stay in their rest pose, and the log says so once.
/// </summary>
public sealed partial class SkinnedMeshRenderer : MeshRenderer
{
    Mesh? _reported;

    /// <summary>One for each bind pose of the mesh.</summary>
    [Stored] public Transform?[] Bones { get; set; } = [];

    /// <summary>What <see cref="LocalBounds"/> moves with; null means this object.</summary>
    [Stored] public Transform? RootBone { get; set; }

    /// <summary>A fixed box for culling; null makes the box follow all bones.</summary>
    [Stored] public Bounds? LocalBounds { get; set; }

    public override Bounds Bounds
    {
        get
        {
            if (LocalBounds is { } local) return local.Transform((RootBone.Live() ?? Transform).ToWorld);
            if (Mesh?.Skin is not { } skin) return base.Bounds;
            Bounds? all = null;
            for (int i = 0; i < skin.Bindposes.Length; i++)
            {
                if (skin.BoundsOf(i)?.Transform(Skinning(skin, i)) is { } moved) all = all?.Union(moved) ?? moved;
            }
            return all ?? base.Bounds;
        }
    }

    internal override bool IsSeen(in Matrix4x4 toClip) => Camera.Sees(Bounds, toClip);

    private protected override void AddBones(DrawQueue queue, Mesh mesh)
    {
        if (mesh.Skin is not { } skin)
        {
            if (Bones.Length > 0 && _reported != mesh) Report(mesh, "has bones, but its mesh has no bone weights");
            return;
        }
        var matrices = queue.AddBones(skin.Bindposes.Length);
        for (int i = 0; i < matrices.Length; i++)
        {
            matrices[i] = Skinning(skin, i);
            if (BoneAt(i) is null && _reported != mesh) Report(mesh, $"lacks bone {i} of {matrices.Length}");
        }
    }

    internal override Matrix4x4 VertexToWorld(int vertex)
    {
        if (Mesh?.Skin is not { } skin) return Transform.ToWorld;
        var weight = skin.Weights[vertex];
        Matrix4x4 blended = default;
        for (int i = 0; i < 4; i++) blended += Skinning(skin, weight.Bone(i)) * weight.Weights[i];
        return blended;
    }

    Transform? BoneAt(int index) => index < Bones.Length ? Bones[index].Live() : null;

    Matrix4x4 Skinning(MeshSkin skin, int index) => BoneAt(index) is { } bone ? skin.Bindposes[index] * bone.ToWorld : Transform.ToWorld;

    void Report(Mesh mesh, string problem)
    {
        _reported = mesh;
        Log.Error($"{this} {problem}: \"{mesh.Name}\" stays in its rest pose there");
    }
}
