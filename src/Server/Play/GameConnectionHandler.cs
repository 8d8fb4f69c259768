using System.Buffers;
using System.IO.Pipelines;
using Microsoft.AspNetCore.Connections;

namespace Kelvarin.Server;

/// <summary>The game port: brings each client's requests to the world, in their order, and its messages back.</summary>
sealed class GameConnectionHandler(GameWorld world) : ConnectionHandler
{
    /// <summary>A client that was sent away has this long to read why.</summary>
    static readonly TimeSpan CloseTimeout = TimeSpan.FromSeconds(2);

    /// <summary>So many requests of one client may wait for their turn.</summary>
    const int MostAhead = 32;

    public override async Task OnConnectedAsync(ConnectionContext line)
    {
        var connection = await world.Connect();
        var writing = connection.WriteAsync(line.Transport.Output);
        var reading = ReadAsync(connection, line.Transport.Input);
        if (await Task.WhenAny(connection.Closed, reading) != reading) await Task.WhenAny(reading, Task.Delay(CloseTimeout));
        line.Transport.Input.CancelPendingRead();
        await world.Disconnect(connection);
        // One that doesn't read would keep the line for ever.
        if (await Task.WhenAny(writing, Task.Delay(CloseTimeout)) != writing) line.Abort();
    }

    async Task ReadAsync(Connection connection, PipeReader input)
    {
        try
        {
            while (true)
            {
                var read = await input.ReadAsync();
                var rest = read.Buffer;
                Task heard = Task.CompletedTask;
                for (int ahead = 1; TryTake(ref rest, out var request); ahead++)
                {
                    if (request is not null) heard = world.HandleRequest(connection, request);
                    // Whoever sends faster than the world answers has to wait, and nobody else.
                    if (ahead % MostAhead == 0) await heard;
                }
                input.AdvanceTo(rest.Start, rest.End);
                await heard;
                if (read.IsCompleted || read.IsCanceled) return;
            }
        }
        catch (Exception e)
            when (e is InvalidDataException or IOException or ConnectionResetException or OperationCanceledException or StoreException)
        {
            // Malformed bytes, a client that is gone, or nothing that can be written: all cost the connection.
        }
    }

    /// <summary>Takes the next whole frame; null for a request that this server doesn't know.</summary>
    static bool TryTake(ref ReadOnlySequence<byte> rest, out IIdPackable? request)
    {
        request = null;
        if (rest.Length <= MessageConst.MessageHeadSize) return false;
        var frames = rest.FirstSpan;
        int before = frames.Length;
        if (!Frame.TryTake(ref frames, out var body))
        {
            if (rest.IsSingleSegment) return false;
            // It goes on in the next piece of memory.
            frames = rest.Slice(0, Math.Min(rest.Length, MessageConst.StreamBufferSize)).ToArray();
            before = frames.Length;
            if (!Frame.TryTake(ref frames, out body)) return false;
        }
        request = Router.DecodeRequest(body)?.Msg as IIdPackable;
        rest = rest.Slice(before - frames.Length);
        return true;
    }
}
