using System.Buffers.Binary;
using System.IO.Compression;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace NetWorkMsg;

/// <summary>
/// Writers for the wire formats of fields. Fields have no tags, so <see cref="UnPackAuxiliary"/> must read them in the same order.
/// </summary>
public static class PackAuxiliary
{
    /// <summary>Writes a varint: groups of 7 bits, lowest first, with the high bit set in every byte but the last.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void Write(this ref PackStream stream, uint value)
    {
        if (value < 0x80) stream.WriteByte((byte)value);
        else WriteGroups(ref stream, value);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void Write(this ref PackStream stream, ulong value)
    {
        if (value < 0x80) stream.WriteByte((byte)value);
        else WriteGroups(ref stream, value);
    }

    static void WriteGroups(ref PackStream stream, ulong value)
    {
        var bytes = stream.Take(GroupCount(value));
        for (int i = 0; i < bytes.Length - 1; i++, value >>= 7) bytes[i] = (byte)(value | 0x80);
        bytes[^1] = (byte)value;
    }

    static int GroupCount(ulong value) => (BitOperations.Log2(value | 1) + 7) / 7;

    /// <summary>Zigzag: small negative numbers stay short.</summary>
    public static void Write(this ref PackStream stream, int value) => stream.Write(ZigzagEncode32(value));

    /// <inheritdoc cref="Write(ref PackStream, int)"/>
    public static void Write(this ref PackStream stream, long value) => stream.Write(ZigzagEncode64(value));

    public static uint ZigzagEncode32(int value) => (uint)(value << 1 ^ value >> 31);

    public static ulong ZigzagEncode64(long value) => (ulong)(value << 1 ^ value >> 63);

    public static void Write(this ref PackStream stream, bool value) => stream.WriteByte(value ? (byte)1 : (byte)0);

    /// <summary>Writes four bytes, big-endian.</summary>
    public static void Write(this ref PackStream stream, float value) => BinaryPrimitives.WriteSingleBigEndian(stream.Take(4), value);

    /// <summary>Writes the byte count, then UTF-8.</summary>
    public static void Write(this ref PackStream stream, string value)
    {
        ArgumentNullException.ThrowIfNull(value);
        // One UTF-16 unit takes one to three bytes. When the count takes as many bytes either way, one pass over the text is enough.
        int prefix = GroupCount((uint)value.Length);
        if (prefix == GroupCount((uint)value.Length * 3) && stream.Rest.Length > prefix
            && Encoding.UTF8.TryGetBytes(value, stream.Rest[prefix..], out int count))
        {
            stream.Write((uint)count);
            stream.Take(count);
            return;
        }
        count = Encoding.UTF8.GetByteCount(value);
        stream.Write((uint)count);
        Encoding.UTF8.GetBytes(value, stream.Take(count));
    }

    public static void Write(this ref PackStream stream, byte[] value)
    {
        ArgumentNullException.ThrowIfNull(value);
        WriteCounted(ref stream, value);
    }

    public static void Write(this ref PackStream stream, NetMsgBuffer value) =>
        WriteCounted(ref stream, value.Data.AsSpan(value.Offset, value.Used));

    static void WriteCounted(ref PackStream stream, ReadOnlySpan<byte> bytes)
    {
        stream.Write((uint)bytes.Length);
        stream.WriteBytes(bytes);
    }

    /// <summary>Whole words of 32 bits; the exact length is not sent.</summary>
    public static void Write(this ref PackStream stream, BitArray value)
    {
        stream.Write((uint)((value.Length + 31) / 32));
        for (int start = 0; start < value.Length; start += 32)
        {
            uint word = 0;
            for (int i = Math.Min(32, value.Length - start) - 1; i >= 0; i--) word = word << 1 | (value[start + i] ? 1u : 0);
            stream.Write(word);
        }
    }

    public static void Write(this ref PackStream stream, BitVector32 value) => stream.Write((uint)value.Data);

    public static void Write(this ref PackStream stream, List<uint> values) => WriteAll(ref stream, values, Write);
    public static void Write(this ref PackStream stream, List<ulong> values) => WriteAll(ref stream, values, Write);
    public static void Write(this ref PackStream stream, List<int> values) => WriteAll(ref stream, values, Write);
    public static void Write(this ref PackStream stream, List<long> values) => WriteAll(ref stream, values, Write);
    public static void Write(this ref PackStream stream, List<string> values) => WriteAll(ref stream, values, Write);

    static void WriteAll<T>(ref PackStream stream, List<T> values, Writer<T> write)
    {
        stream.Write((uint)values.Count);
        foreach (var value in CollectionsMarshal.AsSpan(values)) write(ref stream, value);
    }

    delegate void Writer<T>(ref PackStream stream, T value);

    /// <summary>Writes integers as varints without zigzag, the usual format for lists; negative ones take five bytes.</summary>
    public static void WriteIsAsUs(this ref PackStream stream, IReadOnlyList<int> values)
    {
        stream.Write((uint)values.Count);
        for (int i = 0; i < values.Count; i++) stream.Write((uint)values[i]);
    }

    /// <summary>Writes a record's fields, preceded by its child id if it belongs to a family.</summary>
    public static void Write(this ref PackStream stream, IPackable record) => record.Pack(ref stream, true);

    /// <summary>Writes text, compressed if that is shorter.</summary>
    public static void WriteCompressible(this ref PackStream stream, string value) =>
        stream.WriteCompressible(Encoding.UTF8.GetBytes(value));

    /// <inheritdoc cref="WriteCompressible(ref PackStream, string)"/>
    public static void WriteCompressible(this ref PackStream stream, byte[] value)
    {
        var packed = new MemoryStream();
        using (var gzip = new GZipStream(packed, CompressionLevel.Optimal, leaveOpen: true)) gzip.Write(value);
        bool shorter = packed.Length + 1 < value.Length;
        stream.Write(shorter);
        WriteCounted(ref stream, shorter ? packed.GetBuffer().AsSpan(0, (int)packed.Length) : value);
    }
}
