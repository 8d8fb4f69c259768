using System.Net.Sockets;

namespace Kelvarin.Game;

/// <summary>
/// Writes frames to a socket in call order, from any thread. Each is packed into a queue at once, so a full socket never blocks the caller.
/// </summary>
sealed class Sender(Socket socket, Action<Exception> failed)
{
    readonly Lock _lock = new();
    byte[] _waiting = new byte[2 * MessageConst.StreamBufferSize], _leaving = new byte[2 * MessageConst.StreamBufferSize];
    int _waitingCount;
    bool _isSending, _isBroken, _isFinished;

    /// <summary>False when the message was dropped.</summary>
    public bool Send(IPackable msg)
    {
        try
        {
            lock (_lock)
            {
                if (_isBroken) return false;
                if (_waiting.Length - _waitingCount < MessageConst.StreamBufferSize) Array.Resize(ref _waiting, 2 * _waiting.Length);
                _waitingCount += NetWorkMsg.Frame.Write(msg, _waiting.AsSpan(_waitingCount));
                if (_isSending) return true;
                _isSending = true;
            }
        }
        catch (Exception e)
        {
            Log.Warning($"do send error {msg.GetType().Name}: {e}");
            return false;
        }
        _ = SendWaitingAsync();
        return true;
    }

    /// <summary>Shuts down sending after the queued frames.</summary>
    public void Finish()
    {
        lock (_lock)
        {
            _isFinished = true;
            if (_isSending) return;
            _isSending = true;
        }
        _ = SendWaitingAsync();
    }

    async Task SendWaitingAsync()
    {
        try
        {
            while (TakeWaiting() is > 0 and var count)
                for (int sent = 0; sent < count;)
                    sent += await socket.SendAsync(_leaving.AsMemory(sent, count - sent)).ConfigureAwait(false);
        }
        catch (Exception e)
        {
            lock (_lock) _isBroken = true;
            failed(e);
        }
    }

    int TakeWaiting()
    {
        lock (_lock)
        {
            int count = _waitingCount;
            (_waiting, _leaving, _waitingCount) = (_leaving, _waiting, 0);
            _isSending = count > 0;
            if (count == 0 && _isFinished) socket.Shutdown(SocketShutdown.Send);
            return count;
        }
    }
}
