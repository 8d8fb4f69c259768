using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>Supplies the frames of the <see cref="DeviceCamera"/>. This base class stands for a machine without a camera.</summary>
public class CameraSource
{
    /// <summary>Returns false if there is no camera. The size is a request; frames may have any size.</summary>
    protected internal virtual bool Open(int requestedWidth, int requestedHeight) => false;

    /// <summary>Copies the newest frame into the target without waiting. Returns false when there is no new one.</summary>
    protected internal virtual bool Read(Texture target) => false;

    protected internal virtual void Close() { }

    /// <summary>Fills the target with the largest centred part of an RGBA frame that has the target's aspect ratio.</summary>
    /// <param name="stride">Bytes from one row of the frame to the next.</param>
    protected static void CopyFrame(ReadOnlySpan<byte> frame, int width, int height, int stride, Texture target)
    {
        const uint opaque = 0xFF000000;
        float step = Math.Min((float)width / target.Width, (float)height / target.Height);
        float left = (width - step * target.Width) / 2, top = (height - step * target.Height) / 2;
        var pixels = MemoryMarshal.Cast<byte, uint>(target.Pixels.AsSpan());
        for (int y = 0; y < target.Height; y++)
        {
            var from = MemoryMarshal.Cast<byte, uint>(frame.Slice((int)(top + (y + 0.5f) * step) * stride, width * 4));
            var to = pixels.Slice(y * target.Width, target.Width);
            for (int x = 0; x < to.Length; x++) to[x] = from[(int)(left + (x + 0.5f) * step)] | opaque;
        }
        target.Changed(0, target.Height);
    }
}
