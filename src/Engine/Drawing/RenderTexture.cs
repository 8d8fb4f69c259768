namespace Kelvarin.Engine;

/// <summary>A texture that cameras, full-screen passes and video players draw into. It starts transparent.</summary>
public sealed class RenderTexture : Texture
{
    public RenderTexture(string name, int width, int height, int depth = 24) : base(name, width, height)
    {
        Depth = depth;
        StartEmpty();
    }

    /// <summary>Bits of the depth buffer; with 0, things are drawn in their order without a depth test.</summary>
    public int Depth { get; }

    /// <summary>Samples for each pixel; more than 1 smooths the edges of meshes.</summary>
    public int Samples { get; init; } = 1;

    /// <summary>The depth buffer for shaders to read: red is 0 at the near plane and 1 at the far plane.</summary>
    public DepthTexture DepthTexture => field ??= new(this);
}

/// <summary>The depth buffer of a render texture. It exists only on the graphics device.</summary>
public sealed class DepthTexture(RenderTexture owner) : Texture($"depth of {owner.Name}", owner.Width, owner.Height)
{
    public RenderTexture Owner => owner;
}
