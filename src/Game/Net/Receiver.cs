namespace Kelvarin.Game;

/// <summary>Puts received bytes together to messages, wherever the network has cut them. One thread at a time.</summary>
sealed class Receiver(Action<ServerMsgInfo> received)
{
    readonly byte[] _buffer = new byte[MessageConst.StreamBufferSize];
    int _available;

    /// <summary>Where the next bytes go.</summary>
    public Memory<byte> Room => _buffer.AsMemory(_available);

    /// <summary>
    /// Hands on the messages that the newest bytes complete; those with an unknown id are skipped. Throws on malformed ones, after
    /// which the rest cannot be read either.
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
