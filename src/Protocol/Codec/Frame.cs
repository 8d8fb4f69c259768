using System.Buffers.Binary;

namespace NetWorkMsg;

public static class MessageConst
{
    /// <summary>Bytes in a send or receive buffer; a whole frame fits into it.</summary>
    public const uint StreamBufferSize = 65536;

    /// <summary>Bytes of the length in front of each body.</summary>
    public const int MessageHeadSize = 2;
}

/// <summary>A message on its way: two bytes of length, the highest first, then the body.</summary>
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
    /// Takes the next whole body off the front of what was received; false while more bytes have to come. A length that no
    /// buffer could hold throws <see cref="InvalidDataException"/>.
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
