using System.Buffers;
using System.IO.Pipelines;
using Microsoft.AspNetCore.Connections;

namespace Kelvarin.Server;

/// <summary>Serves the game port: passes each client's requests to the world in order, and writes its messages back.</summary>
sealed class GameConnectionHandler(GameWorld world) : ConnectionHandler
{
    /// <summary>How long a disconnected client has to read its last messages.</summary>
    static readonly TimeSpan CloseTimeout = TimeSpan.FromSeconds(2);

    /// <summary>The maximum number of queued requests per client.</summary>
    const int MaxPending = 32;

    public override async Task OnConnectedAsync(ConnectionContext line)
    {
        var connection = await world.Connect();
        var writing = connection.WriteAsync(line.Transport.Output);
        var reading = ReadAsync(connection, line.Transport.Input);
        if (await Task.WhenAny(connection.Closed, reading) != reading) await Task.WhenAny(reading, Task.Delay(CloseTimeout));
        line.Transport.Input.CancelPendingRead();
        await world.Disconnect(connection);
        // A client that doesn't read would otherwise keep the connection open forever.
        if (await Task.WhenAny(writing, Task.Delay(CloseTimeout)) != writing) line.Abort();
        // The buffers that it may still be working on are released when this method returns.
        await reading;
    }

    async Task ReadAsync(Connection connection, PipeReader input)
    {
        try
        {
            while (true)
            {
                var read = await input.ReadAsync();
                var rest = read.Buffer;
                Task handled = Task.CompletedTask;
                for (int ahead = 1; TryTake(ref rest, out var request); ahead++)
                {
                    if (request is not null) handled = world.HandleRequest(connection, request);
                    // Back pressure: a client that sends too fast delays only itself.
                    if (ahead % MaxPending == 0) await handled;
                }
                input.AdvanceTo(rest.Start, rest.End);
                await handled;
                if (read.IsCompleted || read.IsCanceled) return;
            }
        }
        catch (Exception e) when (e is IOException or ConnectionResetException or OperationCanceledException or StoreException)
        {
            // The client has vanished, or the commit has failed and logged it.
        }
        catch (InvalidDataException e)
        {
            Log.Write(new(LogType.Warning, $"A client is disconnected because it sent malformed data: {e.Message}", ""));
        }
        catch (Exception e)
        {
            Log.Exception(e, "A client is disconnected");
        }
    }

    /// <summary>Reads the next complete frame. The request is null if this server doesn't know it.</summary>
    static bool TryTake(ref ReadOnlySequence<byte> rest, out IIdPackable? request)
    {
        request = null;
        if (rest.Length <= MessageConst.MessageHeadSize) return false;
        var frames = rest.FirstSpan;
        int before = frames.Length;
        if (!Frame.TryTake(ref frames, out var body))
        {
            if (rest.IsSingleSegment) return false;
            // The frame continues in the next buffer segment.
            frames = rest.Slice(0, Math.Min(rest.Length, MessageConst.StreamBufferSize)).ToArray();
            before = frames.Length;
            if (!Frame.TryTake(ref frames, out body)) return false;
        }
        request = Router.DecodeRequest(body)?.Msg as IIdPackable;
        rest = rest.Slice(before - frames.Length);
        return true;
    }
}
