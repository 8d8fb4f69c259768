namespace Kelvarin.Game;

/// <summary>Reassembles received bytes into messages. Not thread-safe.</summary>
sealed class Receiver(Action<ServerMsgInfo> received)
{
    readonly byte[] _buffer = new byte[MessageConst.StreamBufferSize];
    int _available;

    /// <summary>The free part of the buffer, for the next read.</summary>
    public Memory<byte> Room => _buffer.AsMemory(_available);

    /// <summary>
    /// Delivers the messages that the new bytes complete, skipping unknown ids. Throws on a malformed message, after which the stream is
    /// unreadable.
    /// </summary>
    public void Take(int count)
    {
        _available += count;
        ReadOnlySpan<byte> rest = _buffer.AsSpan(0, _available);
        while (NetWorkMsg.Frame.TryTake(ref rest, out var body))
            if (Router.Decode(body) is { } message) received(message);
        if (rest.Length < _available) rest.CopyTo(_buffer);
        _available = rest.Length;
    }
}
