using System.Buffers.Binary;

namespace NetWorkMsg;

/// <summary>The runtime's decompressor treats a truncated gzip stream as one that ends early, so callers check the trailer.</summary>
public static class GzipTrailer
{
    const int MinStreamLength = 20;

    /// <summary>True if the stream ends with the length of its content, as a complete one does.</summary>
    public static bool Matches(ReadOnlySpan<byte> compressed, long contentLength) =>
        compressed.Length >= MinStreamLength && BinaryPrimitives.ReadUInt32LittleEndian(compressed[^4..]) == (uint)contentLength;
}
