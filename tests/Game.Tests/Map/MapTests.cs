using System.Net;
using System.Net.Sockets;
using System.Numerics;
using Script.AOT.Jsons;
using SkiaSharp;

namespace Kelvarin.Game.Tests;

public sealed class MapTests : CoreWorld
{
    [Fact]
    public void Distances_and_places_around_the_player()
    {
        Assert.Equal(6378137 * Math.PI / 180, MapDistance.Between(new(0, 0), new(1, 0)), 1e-6);
        Assert.Equal(0, MapDistance.Between(new(121.5f, 31.2f), new(121.5f, 31.2f)));
        Assert.InRange(MapDistance.Between(new(179.999f, 0), new(-179.999f, 0)), 200, 240);

        var origin = new LngLat(121.5f, 31.2f);
        Assert.Equal(origin, MapBridge.PlaceAt(origin, 77, 0));
        Assert.Equal(origin.y, MapBridge.PlaceAt(origin, 0, 500).y);
        Assert.Equal(origin.x, MapBridge.PlaceAt(origin, 90, 500).x);
        foreach (var start in (LngLat[])[origin, new(179.9999f, 10), new(-179.9999f, -10), new(0, 84.9f), new(0, -84.9f)])
        {
            var place = MapBridge.PlaceAt(start, 180 + (start.x > 0 ? 180 : 0), 500);
            Assert.InRange(place.x, -180, 180);
            Assert.InRange(MapDistance.Between(start, place), 480, 520);
        }
    }

    /// <summary>Wherever one is, a metre has the same length on the screen and the date line leaves no gap.</summary>
    [Theory]
    [InlineData(121.5f, 31.2f)]
    [InlineData(179.9999f, 0)]
    [InlineData(0, 85)]
    [InlineData(-179.9999f, -85)]
    public void The_camera_shows_the_surroundings_anywhere(float longitude, float latitude)
    {
        var (camera, player) = (new MapCamera(), new LngLat(longitude, latitude));
        camera.SetLatitude(latitude);
        camera.JumpTo(WorldPoint.Of(player), 16);
        foreach (int angle in (int[])[0, 90, 180, 270])
        {
            var monster = MapBridge.PlaceAt(player, angle, 100);
            Assert.InRange(camera.ToView(WorldPoint.Of(monster)).Length(), 270, 310);
        }
        camera.Drag(40, -30);
        Assert.InRange((camera.ToView(WorldPoint.Of(player)) - new Vector2(40, 30)).Length(), 0, 0.1f);
        var view = new TownView(camera, new(-540, -960, 1080, 1920));
        Assert.InRange(view.Right.Length(), 0.7f, 1.5f);
        int cells = 0;
        foreach (var cell in view) cells++;
        Assert.InRange(cells, 50, 200);
    }

    [Fact]
    public void Crowded_monsters_make_room_for_each_other_and_for_the_player()
    {
        Vector2[] places = [default, default, new(3, 1), new(3, 1), new(-20, 5), new(10, -30), new(900, 0)];
        MarkerSpread.MoveApart(places, 100, 100);
        Assert.Equal((default, new(900, 0)), (places[0], places[^1]));
        for (int i = 0; i < places.Length; i++)
            for (int j = 0; j < i; j++) Assert.True((places[i] - places[j]).Length() > 90, $"{places[i]} and {places[j]}");
        Assert.All(places[..^1], place => Assert.True(place.Length() < 250, $"{place}"));
    }

    /// <summary>A river that leaves a cell enters the next one, and every bridge stands over it.</summary>
    [Fact]
    public void The_towns_rivers_never_break_off()
    {
        bool Opens(long column, long row, int side) => (Town.BlockAt(column, row), side) switch
        {
            (TownBlock.River, 0 or 2) => true,
            (TownBlock.LeftUp, 0 or 1) => true,
            (TownBlock.DownRight, 2 or 3) => true,
            (TownBlock.LeftDown, 0 or 3) => true,
            (TownBlock.UpRight, 1 or 2) => true,
            _ => false,
        };
        const int left = 0, up = 1, right = 2, down = 3;
        int bridges = 0;
        for (long row = -30; row < 30; row++)
        {
            for (long column = -300; column < 300; column++)
            {
                Assert.Equal(Opens(column, row, right), Opens(column + 1, row, left));
                Assert.Equal(Opens(column, row, down), Opens(column, row + 1, up));
                Assert.Equal(Town.IsAvenue(column) && Opens(column, row, left), Town.HasBridge(column, row));
                if (Town.HasBridge(column, row)) bridges++;
            }
        }
        Assert.InRange(bridges, 900, 1100);
    }

    [Fact]
    public void A_tile_server_may_send_rubbish_nothing_or_too_much()
    {
        string folder = Directory.CreateTempSubdirectory("kelvarin-tiles-").FullName;
        using var server = new TileServer();
        MapTiles tiles = new(server.Address, folder);
        var good = new TileId(3, 0, 1);
        TileId[] bad = [new(3, 1, 0), new(3, 2, 0), new(3, 3, 0)];
        var all = bad.Append(good).Select(id => tiles.Get(id, 0)).ToArray();
        for (long end = Environment.TickCount64 + 20_000; all.Any(tile => tile.IsLoading) && Environment.TickCount64 < end; Thread.Sleep(5))
            Frame();
        Assert.Equal([false, false, false, true], all.Select(tile => tile.Texture is not null));
        int requests = server.Requests;
        tiles.Get(bad[0], 1);
        Assert.Equal(requests, server.Requests);
        tiles.Get(bad[0], 100);
        Assert.True(SpinWait.SpinUntil(() => server.Requests > requests, 20_000), "the tile isn't asked for again");
        tiles.Dispose();

        // The next start finds it on the disk, without the server.
        server.Dispose();
        tiles = new(server.Address, folder);
        var again = tiles.Get(good, 0);
        for (int i = 0; again.IsLoading && i < 2000; i++, Thread.Sleep(5)) Frame();
        Assert.NotNull(again.Texture);
        tiles.Dispose();
        Directory.Delete(folder, recursive: true);
        Assert.Equal([true, false, false], new[] { "https://a/{z}/{x}/{y}", "file:///{z}{x}{y}", "https://a/" }.Select(MapTiles.IsAddress));
    }

    /// <summary>Answers by the tile's column: 0 a picture, 1 text, 2 an error, and 3 without an end.</summary>
    sealed class TileServer : IDisposable
    {
        readonly HttpListener _listener = new();

        public TileServer()
        {
            using (var free = new TcpListener(IPAddress.Loopback, 0))
            {
                free.Start();
                Address = $"http://localhost:{((IPEndPoint)free.LocalEndpoint).Port}/";
            }
            _listener.Prefixes.Add(Address);
            Address += "{z}/{x}/{y}.png";
            _listener.Start();
            _ = Task.Run(Serve);
        }

        public string Address { get; }
        public int Requests { get; private set; }

        async Task Serve()
        {
            using var bitmap = new SKBitmap(256, 256);
            byte[] picture = bitmap.Encode(SKEncodedImageFormat.Png, 90).ToArray();
            while (_listener.IsListening)
            {
                HttpListenerContext context;
                try
                {
                    context = await _listener.GetContextAsync();
                }
                catch (Exception e) when (e is HttpListenerException or ObjectDisposedException)
                {
                    return;
                }
                Requests++;
                string column = context.Request.Url!.Segments[2].Trim('/');
                context.Response.StatusCode = column == "2" ? 500 : 200;
                byte[] body = column switch { "0" => picture, "1" => "not a picture"u8.ToArray(), "3" => new byte[3_000_000], _ => [] };
                try
                {
                    await context.Response.OutputStream.WriteAsync(body);
                    context.Response.Close();
                }
                catch (HttpListenerException)
                {
                    // The client has had enough.
                }
            }
        }

        public void Dispose() => _listener.Close();
    }
}
