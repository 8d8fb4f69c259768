using System.Buffers;
using System.IO.Pipelines;
using System.Threading.Channels;

namespace Kelvarin.Server;

/// <summary>One client's connection. Outgoing messages are held back until the state they describe has been committed.</summary>
sealed class Connection(HashSet<Connection> sending, TimeProvider clock)
{
    /// <summary>A client with this many unread bytes is disconnected.</summary>
    const int MaxUnread = 4 << 20;

    [ThreadStatic] static byte[]? _frame;

    readonly ArrayBufferWriter<byte> _reply = new(), _pushes = new(), _kept = new();
    readonly Channel<byte[]> _leaving = Channel.CreateUnbounded<byte[]>();
    readonly TaskCompletionSource _ended = new(TaskCreationOptions.RunContinuationsAsynchronously);
    int _unread;

    /// <summary>The account that this connection has authenticated as.</summary>
    public string? Account { get; set; }

    /// <summary>Null before the login.</summary>
    public Player? Player { get; set; }

    public StatePushes States => field ??= new(this, clock);

    /// <summary>Timestamp of the last incoming message. Timestamps run in real time, whatever the world's clock speed.</summary>
    public long LastReceivedAt { get; set; } = clock.GetTimestamp();

    /// <summary>Silently drops all requests, to simulate a dead connection.</summary>
    public bool IgnoresRequests { get; set; }

    /// <summary>True once nothing more is received or sent.</summary>
    public bool IsClosed { get; private set; }

    /// <summary>Completes when the connection is closed; its last messages may still be in flight.</summary>
    public Task Closed => _ended.Task;

    /// <summary>Queues a message as part of the current work item. A reply is sent before the pushes that its request caused.</summary>
    public void Send(IIdUnPackable message, bool isReply = false) => Send(Encode(message), isReply);

    /// <inheritdoc cref="Send(IIdUnPackable, bool)"/>
    public void Send(ReadOnlySpan<byte> frame, bool isReply = false)
    {
        if (IsClosed) return;
        (isReply ? _reply : _pushes).Write(frame);
        sending.Add(this);
    }

    /// <summary>Returns the message's frame, which is valid until the next call.</summary>
    public static ReadOnlySpan<byte> Encode(IIdUnPackable message)
    {
        _frame ??= new byte[MessageConst.StreamBufferSize];
        return _frame.AsSpan(0, Frame.Write(message, _frame));
    }

    /// <summary>Accepts the current work item's messages; they are sent after the next commit.</summary>
    public void Accept()
    {
        _kept.Write(_reply.WrittenSpan);
        _kept.Write(_pushes.WrittenSpan);
        Rollback();
    }

    public void Rollback()
    {
        _reply.ResetWrittenCount();
        _pushes.ResetWrittenCount();
    }

    /// <summary>Sends the accepted messages; called after a commit.</summary>
    public void Flush()
    {
        if (_kept.WrittenCount > 0)
        {
            _leaving.Writer.TryWrite(_kept.WrittenSpan.ToArray());
            if (Interlocked.Add(ref _unread, _kept.WrittenCount) > MaxUnread) IsClosed = true;
            _kept.ResetWrittenCount();
        }
        if (!IsClosed) return;
        _leaving.Writer.TryComplete();
        _ended.TrySetResult();
    }

    /// <summary>Closes the connection after the queued messages have been sent.</summary>
    public void Close()
    {
        IsClosed = true;
        sending.Add(this);
    }

    /// <summary>Closes the connection and discards its queued messages, because their changes weren't committed.</summary>
    public void Abort()
    {
        _kept.ResetWrittenCount();
        IsClosed = true;
        Flush();
    }

    /// <summary>Writes outgoing messages until the connection closes. Runs outside the game thread.</summary>
    public async Task WriteAsync(PipeWriter output)
    {
        await foreach (byte[] bytes in _leaving.Reader.ReadAllAsync().ConfigureAwait(false))
        {
            var result = await output.WriteAsync(bytes).ConfigureAwait(false);
            Interlocked.Add(ref _unread, -bytes.Length);
            if (result.IsCompleted) return;
        }
    }
}
