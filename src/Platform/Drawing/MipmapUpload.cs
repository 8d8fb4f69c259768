using System.Buffers;
using System.Runtime.InteropServices;
using Kelvarin.Data;
using Silk.NET.OpenGL;
using Texture = Kelvarin.Engine.Texture;

namespace Kelvarin.Platform;

/// <summary>
/// Computes and uploads the mipmaps of a changed area. Drivers can only do that for a whole texture at a time, and
/// software drivers take longer than a frame for an atlas.
/// </summary>
static class MipmapUpload
{
    public static unsafe void Send(GL gl, Texture texture, Rect area, int levels)
    {
        // Round out to pixels that exist in every level.
        int step = 1 << levels;
        int left = (int)area.X / step * step, top = (int)area.Y / step * step;
        int width = Math.Min(((int)area.XMax + step - 1) / step * step, texture.Width) - left;
        int rows = Math.Min(((int)area.YMax + step - 1) / step * step, texture.Height) - top;

        uint[] half = ArrayPool<uint>.Shared.Rent(Math.Max(width / 2, 1) * Math.Max((rows + 1) / 2, 1));
        var source = MemoryMarshal.Cast<byte, uint>(texture.Pixels)[(top * texture.Width + left)..];
        int stride = texture.Width;
        for (int level = 1; level <= levels; level++)
        {
            (left, top) = (left / 2, top / 2);
            rows = Halve(source, stride, width, rows, half);
            stride = width = Math.Max(width / 2, 1);
            // The last row or column of an odd number has no place of its own.
            int sent = Math.Min(rows, Math.Max(texture.Height >> level, 1) - top);
            if (sent <= 0 || left >= Math.Max(texture.Width >> level, 1)) break;
            fixed (uint* pixels = half)
                gl.TexSubImage2D(GLEnum.Texture2D, level, left, top, (uint)width, (uint)sent, GLEnum.Rgba, GLEnum.UnsignedByte, pixels);
            source = half.AsSpan(0, width * rows);
        }
        ArrayPool<uint>.Shared.Return(half);
    }

    /// <summary>Averages squares of four pixels; the result may overwrite the source. Returns the new number of rows.</summary>
    /// <param name="stride">Pixels from one row of the source to the next.</param>
    static int Halve(ReadOnlySpan<uint> from, int stride, int width, int rows, Span<uint> to)
    {
        const uint parts = 0x00ff00ff;
        int newWidth = Math.Max(width / 2, 1), newRows = (rows + 1) / 2, right = width > 1 ? 1 : 0;
        for (int y = 0; y < newRows; y++)
        {
            var upper = from.Slice(y * 2 * stride, width);
            var lower = y * 2 + 1 < rows ? from.Slice((y * 2 + 1) * stride, width) : upper;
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
