/*
 * Turns the bytes of one message body back into values, as extension methods on UnPackStream,
 * whose position moves on with each read. The body carries no field names or types, so fields have
 * to be read in the order in which they were written, after the id. Most readers rest on the
 * variable-length uint: signed numbers, booleans, counts and bit sets are derived from it, and
 * text, byte arrays and lists begin with a count. Compressible fields put a flag in front and go
 * through Unpack when it is set.
 */
using System.Buffers.Binary;
using System.IO.Compression;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace NetWorkMsg;

/// <summary>
/// Readers for the formats that <see cref="PackAuxiliary"/> writes. Malformed data throws <see cref="InvalidDataException"/>.
/// </summary>
public static class UnPackAuxiliary
{
    /// <summary>
    /// The most that the compressed fields of one message may decompress to; a 64 KB body could otherwise expand to about 60 MB.
    /// </summary>
    const int UnpackedLimit = 1 << 20;


    /// <summary>The body length in front of a frame, from its first two bytes.</summary>
    public static int ReadHead(ReadOnlySpan<byte> head) => BinaryPrimitives.ReadUInt16BigEndian(head);

    /// <summary>The message id that every body starts with.</summary>
    public static uint ReadId(this ref UnPackStream stream)
    {
        stream.Read(out uint id);
        return id;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void Read(this ref UnPackStream stream, out uint value)
    {
        value = stream.ReadByte();
        if (value >= 0x80) value = (uint)ReadGroups(ref stream, value, 32);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void Read(this ref UnPackStream stream, out ulong value)
    {
        value = stream.ReadByte();
        if (value >= 0x80) value = ReadGroups(ref stream, value, 64);
    }

    /// <summary>
    /// Continues a number whose first byte has its high bit set. Each byte adds seven bits, lowest
    /// group first, and a byte below 0x80 ends the number: AC 02 gives 0x2C + (2 &lt;&lt; 7) = 300.
    /// With the first byte, at most five bytes are read for 32 bits and ten for 64; if the last of
    /// them still announces another, this throws.
    /// </summary>
    static ulong ReadGroups(ref UnPackStream stream, ulong value, int bits)
    {
        value &= 0x7F;
        for (int shift = 7; shift < bits; shift += 7)
        {
            ulong next = stream.ReadByte();
            value |= (next & 0x7F) << shift;
            if (next < 0x80) return value;
        }
        throw new InvalidDataException("A number of the message has no end.");
    }

    public static void Read(this ref UnPackStream stream, out int value)
    {
        stream.Read(out uint zigzag);
        value = ZigzagDecode32(zigzag);
    }

    public static void Read(this ref UnPackStream stream, out long value)
    {
        stream.Read(out ulong zigzag);
        value = ZigzagDecode64(zigzag);
    }

    /// <summary>
    /// Undoes the zigzag mapping, which keeps numbers near zero short whatever their sign. The
    /// lowest bit tells whether the other bits are inverted: 0, 1, 2, 3 give 0, -1, 1, -2.
    /// </summary>
    public static int ZigzagDecode32(uint value) => (int)(value >> 1) ^ -(int)(value & 1);

    public static long ZigzagDecode64(ulong value) => (long)(value >> 1) ^ -(long)(value & 1);

    /// <summary>Reads a boolean; only 1 is true.</summary>
    public static void Read(this ref UnPackStream stream, out bool value)
    {
        // Read as a whole number, so that a value of several bytes is used up and the next field
        // still starts at its own first byte.
        stream.Read(out uint number);
        value = number == 1;
    }

    public static void Read(this ref UnPackStream stream, out float value) => value = BinaryPrimitives.ReadSingleBigEndian(stream.Take(4));

    public static void Read(this ref UnPackStream stream, out string value) => value = Text(ReadCounted(ref stream));

    /// <summary>Decodes short text in one pass on the stack; the runtime's method would first scan it for its length.</summary>
    static string Text(ReadOnlySpan<byte> utf8)
    {
        // UTF-8 never decodes to more chars than it has bytes, so a buffer of the byte length is
        // enough, and the limit keeps it to 512 bytes of stack.
        if (utf8.Length > 256) return Encoding.UTF8.GetString(utf8);
        Span<char> text = stackalloc char[utf8.Length];
        return new(text[..Encoding.UTF8.GetChars(utf8, text)]);
    }

    public static void Read(this ref UnPackStream stream, out byte[] value) => value = ReadCounted(ref stream).ToArray();

    public static void Read(this ref UnPackStream stream, out NetMsgBuffer value)
    {
        stream.Read(out byte[] data);
        value = new() { Data = data, Used = data.Length };
    }

    /// <summary>
    /// The span is a view of the body, not a copy; its users turn it into text or an array of their
    /// own.
    /// </summary>
    static ReadOnlySpan<byte> ReadCounted(ref UnPackStream stream) => stream.Take(stream.ReadCount());

    /// <summary>Reads a bit array, whose length is 32 times the number of words sent.</summary>
    public static void Read(this ref UnPackStream stream, out BitArray value)
    {
        int words = stream.ReadCount();
        value = new(words * 32);
        for (int start = 0; start < value.Length; start += 32)
        {
            stream.Read(out uint word);
            // Bit 0 of a word is the first of its 32 places. The array starts out all false, so
            // the loop can stop once no set bit is left: 5 as the second word sets places 32 and
            // 34.
            for (int i = start; word != 0; i++, word >>= 1)
                if ((word & 1) != 0) value[i] = true;
        }
    }

    public static void Read(this ref UnPackStream stream, out BitVector32 value)
    {
        stream.Read(out uint data);
        value = new((int)data);
    }

    public static void Read(this ref UnPackStream stream, out List<uint> values) => ReadAll(ref stream, out values, Read);
    public static void Read(this ref UnPackStream stream, out List<ulong> values) => ReadAll(ref stream, out values, Read);
    public static void Read(this ref UnPackStream stream, out List<int> values) => ReadAll(ref stream, out values, Read);
    public static void Read(this ref UnPackStream stream, out List<long> values) => ReadAll(ref stream, out values, Read);
    public static void Read(this ref UnPackStream stream, out List<string> values) => ReadAll(ref stream, out values, Read);

    static void ReadAll<T>(ref UnPackStream stream, out List<T> values, Reader<T> read)
    {
        foreach (ref var value in MakeRoom(ref stream, out values)) read(ref stream, out value);
    }

    /// <summary>
    /// Func has no ref or out parameters, hence this delegate; its T picks the Read overload for
    /// the elements.
    /// </summary>
    delegate void Reader<T>(ref UnPackStream stream, out T value);

    /// <inheritdoc cref="PackAuxiliary.WriteIsAsUs"/>
    public static void ReadUsAsIs(this ref UnPackStream stream, out List<int> values)
    {
        foreach (ref int value in MakeRoom(ref stream, out values))
        {
            stream.Read(out uint pattern);
            // The bit pattern is taken over without zigzag: 5 stays 5, where the other reader of
            // int lists gives -3.
            value = (int)pattern;
        }
    }

    /// <summary>
    /// Creates the list at its full length and returns its storage, so that elements are read
    /// straight into place. Callers must assign every slot, as SetCount need not clear them, and
    /// must not resize the list while they use the span.
    /// </summary>
    static Span<T> MakeRoom<T>(ref UnPackStream stream, out List<T> values)
    {
        int count = stream.ReadCount();
        values = new(count);
        CollectionsMarshal.SetCount(values, count);
        return CollectionsMarshal.AsSpan(values);
    }

    public static void ReadCompressible(this ref UnPackStream stream, out string value)
    {
        stream.Read(out bool packed);
        value = packed ? Encoding.UTF8.GetString(Unpack(ref stream)) : Encoding.UTF8.GetString(ReadCounted(ref stream));
    }

    public static void ReadCompressible(this ref UnPackStream stream, out byte[] value)
    {
        stream.Read(out bool packed);
        value = packed ? Unpack(ref stream).ToArray() : ReadCounted(ref stream).ToArray();
    }

    /// <summary>
    /// Decompresses one counted gzip field block by block. Each block is added to the stream's
    /// total before it is stored, so an oversized field stops early. The total spans the whole
    /// message: two fields of 600,000 bytes each fail together, though either would pass alone.
    /// </summary>
    static ReadOnlySpan<byte> Unpack(ref UnPackStream stream)
    {
        stream.Read(out byte[] packed);
        using var gzip = new GZipStream(new MemoryStream(packed), CompressionMode.Decompress);
        var content = new MemoryStream();
        Span<byte> block = stackalloc byte[4096];
        for (int count; (count = gzip.Read(block)) > 0;)
        {
            if ((stream.Unpacked += count) > UnpackedLimit)
                throw new InvalidDataException("The packed fields of the message are too long.");
            content.Write(block[..count]);
        }
        if (!GzipTrailer.Matches(packed, content.Length))
            throw new InvalidDataException("A packed field of the message is not whole.");
        // GetBuffer avoids a copy but may be longer than the content, so it is cut to the length
        // written, which the limit keeps well within an int.
        return content.GetBuffer().AsSpan(0, (int)content.Length);
    }
}
