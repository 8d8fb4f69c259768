using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A solid thing in the world.</summary>
public sealed partial class MeshRenderer : Renderer
{
    static readonly Material Plain = new("plain", "lit");

    [Stored] public Mesh? Mesh { get; set; }

    /// <summary>Multiplied with the colours of the mesh and the material.</summary>
    [Stored] public Color Color { get; set; } = Color.White;

    public override Bounds Bounds => (Mesh?.Bounds ?? default).Transform(Transform.ToWorld);

    protected internal override bool IsSolid => true;
    protected override string DefaultShader => "lit";

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        if (Mesh is { IsDestroyed: false } mesh) queue.Add(mesh, material ?? Plain, Transform.ToWorld, Color.Rgba);
    }
}
