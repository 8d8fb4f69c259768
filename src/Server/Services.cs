using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Kelvarin.Server;

/// <summary>Everything that the game talks to, for this machine alone: the game server, accounts, updates and the weather.</summary>
public sealed class Services : IAsyncDisposable
{
    readonly WebApplication _host;
    readonly GameWorld _world;

    Services(WebApplication host, GameWorld world, int webPort) => (_host, _world, WebPort) = (host, world, webPort);

    public int WebPort { get; }

    /// <summary>The address that the game has to know; it ends without a slash. The rest it is told.</summary>
    public string Address => $"http://127.0.0.1:{WebPort}";

    internal GameWorld World => _world;

    /// <param name="folder">Where the server keeps what it remembers.</param>
    /// <param name="updates">Where the content build has published what is new.</param>
    /// <param name="port">Of the web services; 0 takes a free one.</param>
    public static async Task<Services> Start(ITables tables, string folder, string updates, TimeProvider clock, int port = 0)
    {
        DataFolder.Create(folder);
        var world = new GameWorld(tables, folder, clock);
        try
        {
            // An empty builder reads no setting of the machine, and logs nothing: addresses hold signs that are as good as passwords.
            var builder = WebApplication.CreateEmptyBuilder(new());
            builder.Logging.ClearProviders();
            ListenOptions? web = null, game = null;
            builder.Services.AddSingleton(world);
            builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
            {
                kestrel.AddServerHeader = false;
                kestrel.Listen(IPAddress.Loopback, port, listen => web = listen);
                kestrel.Listen(IPAddress.Loopback, 0, listen => (game = listen).UseConnectionHandler<GameConnectionHandler>());
            });
            var host = builder.Build();
            var answers = new WebServices(world, new AccountService(world, () => game!.IPEndPoint!.Port), new UpdateService(updates));
            host.Run(answers.Handle);
            await host.StartAsync();
            var services = new Services(host, world, web!.IPEndPoint!.Port);
            world.PayUrl = services.Address + "/pay";
            return services;
        }
        catch
        {
            world.Dispose();
            throw;
        }
    }

    public async ValueTask DisposeAsync()
    {
        await _world.DisconnectAll();
        await _host.DisposeAsync();
        _world.Dispose();
    }
}
