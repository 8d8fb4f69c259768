using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;

namespace Kelvarin.Server;

/// <summary>
/// Hosts all services on the loopback address: the game server, accounts, updates, weather, and the stand-ins for courier and payment.
/// </summary>
public sealed class Services : IAsyncDisposable
{
    readonly WebApplication _host;
    readonly GameWorld _world;

    Services(WebApplication host, GameWorld world, int webPort) => (_host, _world, WebPort) = (host, world, webPort);

    public int WebPort { get; }

    /// <summary>The base URL, without a trailing slash. The client learns all other addresses from it.</summary>
    public string Address => $"http://127.0.0.1:{WebPort}";

    internal GameWorld World => _world;

    /// <param name="folder">The folder of the server's database.</param>
    /// <param name="updates">The folder in which the content build publishes updates.</param>
    /// <param name="port">The web services' port; 0 picks a free one.</param>
    public static async Task<Services> Start(ITables tables, string folder, string updates, TimeProvider clock, int port = 0)
    {
        DataFolder.Create(folder);
        var settings = ServiceSettings.Load(folder);
        var world = new GameWorld(tables, folder, clock) { Settings = settings };
        try
        {
            // An empty builder reads no machine settings and logs nothing: URLs contain signatures that are equivalent to passwords.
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
            var answers = new WebServices(world, new AccountService(world, () => game!.IPEndPoint!.Port), new UpdateService(updates),
                new CourierService(world));
            host.Run(answers.Handle);
            await host.StartAsync();
            var services = new Services(host, world, web!.IPEndPoint!.Port);
            world.Address = services.Address;
            world.StartBackups(ServiceSettings.FileIn(folder).BackUp);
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
