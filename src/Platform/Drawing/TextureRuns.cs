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
