using System.Net;
using System.Net.Sockets;
using System.Text;
using Script.AOT.Jsons;
using Script.AssetManagers;
using Script.UI.Login;

namespace Kelvarin.Game.Tests;

[Collection(FreshData.Name)]
public sealed class DownloadTests : IDisposable
{
    public enum Answer { Whole, Missing, Half, BreaksOff, StandsStill, NoGzip }

    const long Version = 5;

    static readonly byte[] Content = [.. Enumerable.Range(0, 5000).Select(i => (byte)(i * i % 251))], Packed = Gzip.Zip(Content);

    readonly FreshData _data = new();
    readonly TcpListener _service = new(IPAddress.Loopback, 0);

    public DownloadTests() => _service.Start();

    public void Dispose()
    {
        _service.Dispose();
        _data.Dispose();
    }

    async Task Serve(Answer answer)
    {
        using var client = await _service.AcceptTcpClientAsync();
        using var reader = new StreamReader(client.GetStream());
        while (await reader.ReadLineAsync() is { Length: > 0 }) { }
        byte[] body = answer switch { Answer.Whole => Packed, Answer.NoGzip => Content, _ => Packed[..(Packed.Length / 2)] };
        int announced = answer is Answer.BreaksOff or Answer.StandsStill ? Packed.Length : body.Length;
        string head = $"HTTP/1.1 {(answer == Answer.Missing ? 404 : 200)} -\r\nContent-Length: {announced}\r\nConnection: close\r\n\r\n";
        await client.Client.SendAsync((byte[])[.. Encoding.ASCII.GetBytes(head), .. body]);
        if (answer == Answer.StandsStill) await reader.ReadToEndAsync();
    }

    /// <summary>The service answers once, so the item that is there already must not be asked for.</summary>
    Task Download(Answer answer)
    {
        _ = Serve(answer);
        UpdateItem[] items =
        [
            new() { Name = "bin.there", Version = Version, Size = 9 },
            new() { Name = "bin.new", Version = Version, Size = Packed.Length },
        ];
        var screen = new CheckUpdate { StallTimeout = TimeSpan.FromSeconds(answer == Answer.StandsStill ? 0.1 : 30) };
        return screen.DownloadItems($"http://{_service.LocalEndpoint}", Version, new() { Items = items });
    }

    [Theory]
    [InlineData(Answer.Missing)]
    [InlineData(Answer.Half)]
    [InlineData(Answer.BreaksOff)]
    [InlineData(Answer.StandsStill)]
    [InlineData(Answer.NoGzip)]
    public async Task An_item_that_does_not_come_whole_is_not_installed_and_comes_with_the_next_try(Answer first)
    {
        AssetManager.UpdateResource("bin.there", [1], Version + 1);
        await Assert.ThrowsAnyAsync<Exception>(() => Download(first));
        Assert.Equal((0, 0), (AssetManager.GetResourceUpdateTime("bin.new"), Database.GetGameUtils(GameUtils.Version, 0L)));

        await Download(Answer.Whole);
        using var item = AssetManager.LoadResource("bin.new");
        Assert.Equal(Content, item.Content);
        Assert.Equal(Version, Database.GetGameUtils(GameUtils.Version, 0L));
    }

    [Fact]
    public async Task One_missing_item_does_not_keep_the_others_from_being_installed()
    {
        // So many that most of them have to wait for the first ones.
        var items = Enumerable.Range(0, 4 * Environment.ProcessorCount)
            .Select(i => new UpdateItem { Name = $"bin.part{i}", Version = Version, Size = Packed.Length }).ToArray();
        for (int i = 0; i < items.Length; i++) _ = Serve(i == 0 ? Answer.Missing : Answer.Whole);
        var download = new CheckUpdate().DownloadItems($"http://{_service.LocalEndpoint}", Version, new() { Items = items });

        await Assert.ThrowsAsync<HttpRequestException>(() => download);
        Assert.Single(items, item => AssetManager.GetResourceUpdateTime(item.Name!) == 0);
        Assert.Equal(0, Database.GetGameUtils(GameUtils.Version, 0L));
    }
}
