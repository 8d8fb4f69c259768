namespace NetWorkMsg;

/// <summary>Reads exactly one message body. Reading beyond it throws <see cref="InvalidDataException"/>.</summary>
public ref struct UnPackStream(ReadOnlySpan<byte> body)
{
    readonly ReadOnlySpan<byte> _body = body;
    int _position;

    /// <summary>Bytes not read yet.</summary>
    public readonly int Left => _body.Length - _position;

    /// <summary>The number of bytes that its compressed fields have decompressed to so far.</summary>
    internal int Unpacked { get; set; }

    internal byte ReadByte()
    {
        if ((uint)_position >= (uint)_body.Length) ThrowShort();
        return _body[_position++];
    }

    internal ReadOnlySpan<byte> Take(int count)
    {
        if ((uint)count > (uint)Left) ThrowShort();
        var taken = _body.Slice(_position, count);
        _position += count;
        return taken;
    }

    /// <summary>
    /// Reads an element count and checks it against the remaining bytes before anything is allocated; <paramref name="least"/> is the
    /// minimum size of an element.
    /// </summary>
    public int ReadCount(int least = 1)
    {
        this.Read(out uint count);
        if (count > (uint)Left / (uint)least) ThrowShort();
        return (int)count;
    }

    static void ThrowShort() => throw new InvalidDataException("The message ends before its fields do.");
}
