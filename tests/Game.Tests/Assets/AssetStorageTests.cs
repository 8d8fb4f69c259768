using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

[Collection(FreshData.Name)]
public sealed class AssetStorageTests : IDisposable
{
    readonly FreshData _data = new();

    public void Dispose() => _data.Dispose();

    static ResourceMeta Meta(string name) => Serializer.Read<ResourceMeta>(AssetManager.DataBase!.Get("ResourceMeta", name)!);

    /// <summary>Bytes of which the first part can't be packed and the rest can.</summary>
    static byte[] Content(int size, int random)
    {
        byte[] content = new byte[size];
        new Random(1).NextBytes(content.AsSpan(0, random));
        return content;
    }

    [Fact]
    public void Assets_are_packed_where_it_is_worth_it_and_read_back_plain()
    {
        int packed = 0;
        foreach (var (size, random) in ((int, int)[])
        [
            (0, 0), (32768, 0), (32769, 0), (40000, 35500), (40000, 35700), (40000, 35800), (40000, 35900), (40000, 36000), (40000, 40000),
        ])
        {
            byte[] content = Content(size, random);
            AssetManager.UpdateResource("bin.x", content, size);
            bool isWorthIt = size > 32768 && Lz4.Compress(content).Length < size * 9 / 10;
            Assert.Equal((isWorthIt, size, size),
                (Meta("bin.x").IsCompress, Meta("bin.x").Size, AssetManager.GetResourceUpdateTime("bin.x")));
            using var item = AssetManager.LoadResource("bin.x");
            Assert.Equal(content, item.Content);
            if (isWorthIt) packed++;
        }
        Assert.InRange(packed, 2, 6);
        Assert.Equal(0, AssetManager.GetResourceUpdateTime("bin.none"));
        Assert.Throws<KeyNotFoundException>(() => AssetManager.LoadResource("bin.none"));

        using var transaction = AssetManager.DataBase!.Begin();
        AssetManager.UpdateResource("bin.now", [1], transaction);
        Assert.InRange(DateTimeOffset.UtcNow.ToUnixTimeSeconds() - AssetManager.GetResourceUpdateTime("bin.now", transaction), 0, 60);
        Assert.Equal([1], AssetManager.LoadResource("bin.now").Content);
    }

    [Fact]
    public async Task Downloads_of_many_threads_leave_every_asset_whole()
    {
        await Task.WhenAll(Enumerable.Range(0, 8).Select(thread => Task.Run(() =>
        {
            for (int i = 0; i < 20; i++)
            {
                AssetManager.UpdateResource("spr.shared", Content(40000, thread * 5000), thread);
                AssetManager.UpdateResource($"spr.{thread}.{i}", Content(1000, 1000), i);
                Assert.Equal(40000, AssetManager.LoadResource("spr.shared").Content.Length);
            }
        }, TestContext.Current.CancellationToken)));
        Assert.Equal(161, AssetManager.DataBase!.Keys("ResourceMeta").Count);
    }

    [Fact]
    public void The_installed_assets_are_described_beside_them()
    {
        Assert.Null(AssetsDescription.LoadFromOriginal());
        new AssetsDescription { LastUpdateTime = 5 }.Save();
        new AssetsDescription { LastUpdateTime = 6 }.Save();
        Assert.Equal(6, AssetsDescription.LoadFromOriginal()!.LastUpdateTime);

        // No file names other services: the game's own stand in.
        LoginConfig.Services = () => "http://own";
        Assert.Equal("http://own", LoginConfig.Load().LoginServerUrl);
    }
}
