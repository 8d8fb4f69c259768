using System.Buffers.Binary;
using K4os.Compression.LZ4;

namespace Kelvarin.Data;

/// <summary>LZ4 blocks prefixed with their uncompressed length.</summary>
public static class Lz4
{
    /// <summary>LZ4's maximum ratio; a corrupt length must not cause a huge allocation.</summary>
    const int MaxRatio = 255;

    public static byte[] Compress(ReadOnlySpan<byte> content)
    {
        byte[] packed = new byte[4 + LZ4Codec.MaximumOutputSize(content.Length)];
        BinaryPrimitives.WriteInt32LittleEndian(packed, content.Length);
        int size = LZ4Codec.Encode(content, packed.AsSpan(4), LZ4Level.L03_HC);
        if (size < 0) throw new InvalidOperationException("compression failed");
        Array.Resize(ref packed, 4 + size);
        return packed;
    }

    public static byte[] Decompress(ReadOnlySpan<byte> packed)
    {
        int size = packed.Length < 4 ? -1 : BinaryPrimitives.ReadInt32LittleEndian(packed);
        if (size < 0 || size > (packed.Length - 4L) * MaxRatio)
            throw new InvalidDataException("damaged compressed data: impossible length");
        byte[] content = new byte[size];
        if (size > 0 && LZ4Codec.Decode(packed[4..], content) != size) throw new InvalidDataException("damaged compressed data");
        return content;
    }
}
