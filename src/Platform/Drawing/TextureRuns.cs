using System.Numerics;
using Kelvarin.Engine;

namespace Kelvarin.Platform;

/// <summary>
/// Splits a call's quads into runs that use one texture each. A software driver samples every texture of a call for every pixel, so
/// large quads are cheaper in calls of their own, while small ones such as glyphs are not worth a call.
/// </summary>
static class TextureRuns
{
    /// <summary>The texture samples that cost a software driver about as much as one more call.</summary>
    const float SamplesPerCall = 2000;

    /// <summary>How many times smaller than its texture a quad may be until the driver chooses the first mipmap.</summary>
    static readonly float _largestShrink = MathF.Pow(2, 0.5f - TextureStore.MipmapBias) * 0.99f;

    /// <summary>Whether drawing the runs one by one saves more than the further calls cost.</summary>
    /// <param name="slots">The number of textures that the shader samples for the whole call.</param>
    /// <param name="pixelScale">Pixels for one unit of the vertices.</param>
    public static bool AreCheaper(ReadOnlySpan<Vertex> quads, int slots, float pixelScale)
    {
        float area = 0;
        for (int i = 0; i < quads.Length; i += 4)
            area += Vector3.Cross(quads[i + 2].Position - quads[i].Position, quads[i + 3].Position - quads[i + 1].Position).Length() / 2;
        int runs = 0;
        for (; !quads.IsEmpty; runs++) quads = quads[(First(quads).Quads * 4)..];
        return area * pixelScale * pixelScale * (slots - 1) > SamplesPerCall * (runs - 1);
    }

    /// <summary>The first quads that all need the texture's mipmaps, or can all do without.</summary>
    /// <param name="toPixels">From the space of the vertices to pixels, anywhere on the target.</param>
    public static (bool NeedMipmaps, int Quads) FirstAlike(ReadOnlySpan<Vertex> quads, Texture texture, Matrix4x4 toPixels)
    {
        var size = new Vector2(texture.Width, texture.Height);
        bool? need = null;
        int end = 0;
        for (; end < quads.Length; end += 4)
        {
            bool? next = NeedsMipmaps(quads.Slice(end, 4), size, toPixels);
            if (need is not null && next is not null && next != need) break;
            need ??= next;
        }
        return (need ?? false, end / 4);
    }

    /// <summary>Whether a quad shows the texture so small, or so much from the side, that it should read a mipmap.</summary>
    /// <returns>Null if it shows no texture.</returns>
    static bool? NeedsMipmaps(ReadOnlySpan<Vertex> quad, Vector2 textureSize, Matrix4x4 toPixels)
    {
        if (quad[0].Slot == Textures.None) return null;
        var corner = Vector4.Transform(quad[0].Position, toPixels);
        bool isShrunk = false;
        for (int side = 1; side < 4; side += 2)
        {
            var end = Vector4.Transform(quad[side].Position, toPixels);
            if (Math.Abs(end.W - corner.W) > corner.W * 0.01f) return true;
            float pixels = (end.AsVector2() - corner.AsVector2()).Length() / corner.W;
            if (pixels < 0.01f) return null;
            isShrunk |= ((quad[side].Uv - quad[0].Uv) * textureSize).Length() > pixels * _largestShrink;
        }
        return isShrunk;
    }

    /// <summary>The first run. Quads without a texture belong to any run.</summary>
    public static (int Slot, int Quads) First(ReadOnlySpan<Vertex> quads)
    {
        int slot = Textures.None, end = 0;
        for (; end < quads.Length; end += 4)
        {
            int next = quads[end].Slot;
            if (slot == Textures.None) slot = next;
            else if (next != slot && next != Textures.None) break;
        }
        return (slot == Textures.None ? 0 : slot, end / 4);
    }
}
