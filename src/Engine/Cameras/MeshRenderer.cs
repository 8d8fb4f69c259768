using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Draws a mesh, each sub-mesh with the material of its slot. With fewer materials the last one draws the rest; extra ones draw the
/// last sub-mesh again.
/// </summary>
public partial class MeshRenderer : Renderer
{
    static readonly Material Plain = new("plain", "lit");

    public MeshRenderer() => ReceiveShadows = true;

    [Stored] public Mesh? Mesh { get; set; }

    /// <summary>Multiplied with the colours of the mesh and the material.</summary>
    [Stored] public Color Color { get; set; } = Color.White;

    public override Bounds Bounds => (Mesh?.Bounds ?? default).Transform(Transform.ToWorld);

    /// <summary>The mesh's own box fits a turned object more tightly than <see cref="Bounds"/>.</summary>
    internal override bool IsSeen(in Matrix4x4 toClip) => Mesh is { } mesh && Camera.Sees(mesh.Bounds, Transform.ToWorld * toClip);

    protected internal override RenderPass Pass
    {
        get
        {
            var first = Material ?? Plain;
            if (first.Has(ShaderTraits.Sky)) return RenderPass.Sky;
            return first.IsSolid && (Color.A >= 1 || first.Has(ShaderTraits.Opaque)) ? RenderPass.Solid : RenderPass.Transparent;
        }
    }

    protected override string DefaultShader => Plain.Shader;

    /// <summary>Takes one vertex of the mesh to where it is drawn now.</summary>
    internal virtual Matrix4x4 VertexToWorld(int vertex) => Transform.ToWorld;

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (Mesh is not { IsDestroyed: false, SubMeshes.Length: > 0 and var subMeshes } mesh) return;
        bool isReplaced = material != Material;
        int firstBone = queue.Bones.Length;
        AddBones(queue, mesh);
        for (int slot = 0; slot < (isReplaced ? subMeshes : Math.Max(subMeshes, MaterialCount)); slot++)
        {
            int ownSlot = Math.Min(slot, MaterialCount - 1);
            var own = ownSlot == 0 ? Material ?? Plain : MaterialAt(ownSlot);
            if (own is null) continue;
            var used = isReplaced ? material ?? own : own;
            ref var call = ref queue.AddSubMesh(mesh, Math.Min(slot, subMeshes - 1), used, Transform.ToWorld, Color.Rgba);
            (call.FirstBone, call.Bones, call.Layer) = (firstBone, queue.Bones.Length - firstBone, Object.Layer);
        }
    }

    private protected virtual void AddBones(DrawQueue queue, Mesh mesh) { }
}
