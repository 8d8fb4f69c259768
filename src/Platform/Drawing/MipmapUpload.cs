using System.Buffers;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;
using Texture = Kelvarin.Engine.Texture;

namespace Kelvarin.Platform;

/// <summary>
/// Computes and uploads the mipmaps of changed rows. Drivers can only do that for a whole texture at a time, and
/// software drivers take longer than a frame for an atlas.
/// </summary>
static class MipmapUpload
{
    public static unsafe void Send(GL gl, Texture texture, int from, int to)
    {
        // Round out to rows that exist in every level.
        const int step = 1 << Texture.Mipmaps;
        from = from / step * step;
        to = Math.Min((to + step - 1) / step * step, texture.Height);

        int width = texture.Width, rows = to - from, first = from;
        uint[] half = ArrayPool<uint>.Shared.Rent(Math.Max(width / 2, 1) * Math.Max((rows + 1) / 2, 1));
        var source = MemoryMarshal.Cast<byte, uint>(texture.Pixels)[(from * width)..(to * width)];
        for (int level = 1; level <= Texture.Mipmaps; level++)
        {
            first /= 2;
            int height = Math.Max(texture.Height >> level, 1);
            rows = Halve(source, width, rows, half);
            width = Math.Max(width / 2, 1);
            // The last row of an odd number has no place of its own.
            int sent = Math.Min(rows, height - first);
            if (sent <= 0) break;
            fixed (uint* pixels = half)
                gl.TexSubImage2D(GLEnum.Texture2D, level, 0, first, (uint)width, (uint)sent, GLEnum.Rgba, GLEnum.UnsignedByte, pixels);
            source = half.AsSpan(0, width * rows);
        }
        ArrayPool<uint>.Shared.Return(half);
    }

    /// <summary>Averages squares of four pixels; the result may overwrite the source. Returns the new number of rows.</summary>
    static int Halve(ReadOnlySpan<uint> from, int width, int rows, Span<uint> to)
    {
        const uint parts = 0x00ff00ff;
        int newWidth = Math.Max(width / 2, 1), newRows = (rows + 1) / 2, right = width > 1 ? 1 : 0;
        for (int y = 0; y < newRows; y++)
        {
            var upper = from.Slice(y * 2 * width, width);
            var lower = y * 2 + 1 < rows ? from.Slice((y * 2 + 1) * width, width) : upper;
            var line = to.Slice(y * newWidth, newWidth);
            for (int x = 0; x < line.Length; x++)
            {
                uint a = upper[x * 2], b = upper[x * 2 + right], c = lower[x * 2], d = lower[x * 2 + right];
                uint even = (a & parts) + (b & parts) + (c & parts) + (d & parts) + 0x00020002;
                uint odd = (a >> 8 & parts) + (b >> 8 & parts) + (c >> 8 & parts) + (d >> 8 & parts) + 0x00020002;
                line[x] = even >> 2 & parts | (odd >> 2 & parts) << 8;
            }
        }
        return newRows;
    }
}
