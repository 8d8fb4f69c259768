namespace NetWorkMsg;

/// <summary>Writes one message into the caller's fixed-size buffer.</summary>
public ref struct PackStream(Span<byte> buffer)
{
    readonly Span<byte> _buffer = buffer;

    /// <summary>Bytes written so far.</summary>
    public int Position { get; private set; }

    public readonly ReadOnlySpan<byte> Written => _buffer[..Position];

    internal void WriteByte(byte value)
    {
        if ((uint)Position >= (uint)_buffer.Length) ThrowFull();
        _buffer[Position++] = value;
    }

    internal void WriteBytes(scoped ReadOnlySpan<byte> bytes) => bytes.CopyTo(Take(bytes.Length));

    /// <summary>The next <paramref name="count"/> bytes, to be filled by the caller.</summary>
    internal Span<byte> Take(int count)
    {
        if (count > _buffer.Length - Position) ThrowFull();
        var taken = _buffer.Slice(Position, count);
        Position += count;
        return taken;
    }

    /// <summary>The free space, for a writer that learns its length while writing; commit it with <see cref="Take"/>.</summary>
    internal readonly Span<byte> Rest => _buffer[Position..];

    static void ThrowFull() => throw new InvalidOperationException("The message does not fit into one frame.");
}
