using System.Buffers.Binary;

namespace NetWorkMsg;

public static class MessageConst
{
    /// <summary>Bytes in a send or receive buffer; a whole frame fits into it.</summary>
    public const uint StreamBufferSize = 65536;

    /// <summary>The size of the length prefix before each body.</summary>
    public const int MessageHeadSize = 2;
}

/// <summary>Message framing: a two-byte big-endian length, then the body.</summary>
public static class Frame
{
    const int BodyLimit = (int)MessageConst.StreamBufferSize - MessageConst.MessageHeadSize;

    /// <summary>Writes a message as one frame and returns its size; throws when the message has no encoding or is too long.</summary>
    public static int Write(IPackable message, Span<byte> buffer)
    {
        var body = buffer[MessageConst.MessageHeadSize..];
        var stream = new PackStream(body.Length > BodyLimit ? body[..BodyLimit] : body);
        message.Pack(ref stream, true);
        BinaryPrimitives.WriteUInt16BigEndian(buffer, (ushort)stream.Position);
        return MessageConst.MessageHeadSize + stream.Position;
    }

    /// <summary>
    /// Takes the next complete body from the received bytes; returns false if more are needed. A length that exceeds the buffer size throws
    /// <see cref="InvalidDataException"/>.
    /// </summary>
    public static bool TryTake(ref ReadOnlySpan<byte> received, out ReadOnlySpan<byte> body)
    {
        body = default;
        if (received.Length <= MessageConst.MessageHeadSize) return false;
        int length = UnPackAuxiliary.ReadHead(received);
        if (length > BodyLimit) throw new InvalidDataException("A frame is longer than any message may be.");
        if (received.Length < MessageConst.MessageHeadSize + length) return false;
        body = received.Slice(MessageConst.MessageHeadSize, length);
        received = received[(MessageConst.MessageHeadSize + length)..];
        return true;
    }
}
