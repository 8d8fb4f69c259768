using System.Net;
using System.Net.Sockets;
using Kelvarin.Desktop.Drive;

namespace Kelvarin.Desktop.Tests;

public sealed class SlowNetworkTests
{
    [Fact]
    public async Task What_a_game_sent_before_it_closed_has_arrived_when_its_process_ends()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var network = new SlowNetwork(TimeSpan.FromMilliseconds(50));
        var game = await network.Connect(new() { Host = "127.0.0.1", Port = ((IPEndPoint)listener.LocalEndpoint).Port });
        using var server = await listener.AcceptSocketAsync();
        await server.SendAsync("hello"u8.ToArray());
        byte[] received = new byte[5];
        await new NetworkStream(game).ReadExactlyAsync(received);
        Assert.Equal("hello"u8.ToArray(), received);

        await game.SendAsync("bye"u8.ToArray());
        game.Shutdown(SocketShutdown.Send);
        network.Dispose();
        Assert.Equal(3, server.Available);
    }
}
