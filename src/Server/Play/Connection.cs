using System.Buffers;
using System.IO.Pipelines;
using System.Threading.Channels;

namespace Kelvarin.Server;

/// <summary>One client's line. Messages for it leave when the state that they tell of is on the disk.</summary>
sealed class Connection(HashSet<Connection> speaking)
{
    /// <summary>A client that leaves so much unread is cut off.</summary>
    const int MostUnread = 4 << 20;

    [ThreadStatic] static byte[]? _frame;

    readonly ArrayBufferWriter<byte> _reply = new(), _pushes = new(), _kept = new();
    readonly Channel<byte[]> _leaving = Channel.CreateUnbounded<byte[]>();
    readonly TaskCompletionSource _ended = new(TaskCreationOptions.RunContinuationsAsynchronously);
    int _unread;

    /// <summary>The account whose token this connection has shown.</summary>
    public string? Account { get; set; }

    /// <summary>None before the login.</summary>
    public Player? Player { get; set; }

    /// <summary>
    /// When the last message came: a timestamp of the world's clock, which runs in real time however fast the world does.
    /// </summary>
    public long LastReceivedAt { get; set; }

    /// <summary>What it asks isn't heard any more, which it can't know.</summary>
    public bool IgnoresRequests { get; set; }

    /// <summary>Nothing more is heard or said.</summary>
    public bool IsClosed { get; private set; }

    /// <summary>The end has come, and its last words are on their way.</summary>
    public Task Closed => _ended.Task;

    /// <summary>
    /// Adds to what the running work says. The reply to its request goes ahead of everything that the request has caused.
    /// </summary>
    public void Send(IIdUnPackable message, bool isReply = false)
    {
        if (IsClosed) return;
        _frame ??= new byte[MessageConst.StreamBufferSize];
        (isReply ? _reply : _pushes).Write(_frame.AsSpan(0, Frame.Write(message, _frame)));
        speaking.Add(this);
    }

    /// <summary>The work went well: what it said leaves after the next commit.</summary>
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

    /// <summary>What was kept is true and leaves.</summary>
    public void Flush()
    {
        if (_kept.WrittenCount > 0)
        {
            _leaving.Writer.TryWrite(_kept.WrittenSpan.ToArray());
            if (Interlocked.Add(ref _unread, _kept.WrittenCount) > MostUnread) IsClosed = true;
            _kept.ResetWrittenCount();
        }
        if (!IsClosed) return;
        _leaving.Writer.TryComplete();
        _ended.TrySetResult();
    }

    /// <summary>Ends the line, after what was said so far has left.</summary>
    public void Close()
    {
        IsClosed = true;
        speaking.Add(this);
    }

    /// <summary>Ends it without another word: what it was to hear has not happened.</summary>
    public void Abort()
    {
        _kept.ResetWrittenCount();
        IsClosed = true;
        Flush();
    }

    /// <summary>Writes what leaves until the end. Runs beside the game's thread.</summary>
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
