using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A sky around every perspective camera that sees its layer, for a material of the "sky" shader. It turns with its object; its
/// position doesn't matter.
/// </summary>
public sealed class Skybox : Renderer
{
    static readonly Material Gradient = new("sky", "sky");

    /// <summary>The rows of a tall tube of radius 1 that is closed at both ends.</summary>
    static readonly Vector2[] Profile = [new(0, 8), new(1, 8), new(1, 1), new(1, -1), new(1, -8), new(0, -8)];

    static readonly Mesh Tube = MeshShapes.Grid(64, Profile.Length - 1, static uv =>
    {
        var row = Profile[(int)MathF.Round(uv.Y * (Profile.Length - 1))];
        var (sin, cos) = MathF.SinCos(uv.X * MathF.Tau);
        return (new(sin * row.X, row.Y, cos * row.X), new(-sin, 0, -cos));
    }).ToMesh("sky");

    public Skybox() => ShadowCastingMode = ShadowCastingMode.Off;

    public override Bounds Bounds => new(default, new(1e6f));

    protected internal override RenderPass Pass => RenderPass.Sky;
    protected override string DefaultShader => Gradient.Shader;

    protected internal override void Draw(DrawQueue queue, Material? material)
    {
        var eye = queue.View.Eye;
        if (eye.IsOrthographic) return;
        queue.Add(Tube, material ?? Gradient, Matrix4x4.CreateFromQuaternion(Transform.Rotation) with { Translation = eye.Position });
    }
}
