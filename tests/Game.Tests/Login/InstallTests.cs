using System.IO.Compression;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

[Collection(FreshData.Name)]
public sealed class InstallTests : IDisposable
{
    readonly FreshData _data = new();
    readonly string _before = AssetsDescription.BuiltInPath;

    public InstallTests()
    {
        AssetsDescription.BuiltInPath = Directory.CreateTempSubdirectory("kelvarin-built-in").FullName;
        AssetManager.CloseDatabase();
    }

    public void Dispose()
    {
        Directory.Delete(AssetsDescription.BuiltInPath, recursive: true);
        AssetsDescription.BuiltInPath = _before;
        _data.Dispose();
    }

    static void Ship(long version, params (string Name, string Text)[] files)
    {
        string archive = Path.Combine(AssetsDescription.BuiltInPath, "assets");
        File.Delete(archive);
        using (var zip = ZipFile.Open(archive, ZipArchiveMode.Create))
        {
            using (var login = zip.CreateEntry("Original/bin.loginconfig").Open()) login.Write(DatabaseHelper.Serialize(new LoginConfig()));
            foreach (var (name, text) in files)
            {
                using var writer = new StreamWriter(zip.CreateEntry(name).Open());
                writer.Write(text);
            }
        }
        File.WriteAllBytes(Path.Combine(AssetsDescription.BuiltInPath, "bin.assetsdescription"),
            DatabaseHelper.Serialize(new AssetsDescription { LastUpdateTime = version }));
    }

    static string Installed(string name) => File.ReadAllText(Path.Combine(AssetManager.RootPath, name));

    [Fact]
    public void Another_archive_replaces_the_database_and_leaves_other_files()
    {
        Ship(5, ("Database/data.db", "new"), ("Original/policy", "1"));
        Database.UpdateGameUtils(GameUtils.Version, 99L);
        Directory.CreateDirectory(AssetManager.OriginalPath);
        File.WriteAllText(Path.Combine(AssetManager.ResourcePath, "data.db-wal"), "old journal");
        File.WriteAllText(Path.Combine(AssetManager.OriginalPath, "own"), "kept");

        Assert.False(BuiltInAssets.IsInstalled);
        float last = 0;
        BuiltInAssets.Install(done => last = done);
        Assert.True(BuiltInAssets.IsInstalled);
        Assert.Equal(("new", "1", "kept", 1f, 0L),
            (Installed("Database/data.db"), Installed("Original/policy"), Installed("Original/own"),
                last, Database.GetGameUtils(GameUtils.Version, -1L)));
        Assert.Single(Directory.GetFiles(AssetManager.ResourcePath));

        // So does a damaged file that the login needs.
        string login = Path.Combine(AssetManager.OriginalPath, "bin.loginconfig");
        File.WriteAllBytes(login, File.ReadAllBytes(login)[..10]);
        Assert.False(BuiltInAssets.IsInstalled);
        BuiltInAssets.Install(_ => { });
        Assert.True(BuiltInAssets.IsInstalled);

        // An older program counts as another one too.
        Ship(4, ("Database/data.db", "older"));
        Assert.False(BuiltInAssets.IsInstalled);
    }

    [Fact]
    public void A_broken_archive_leaves_the_installed_assets_alone()
    {
        Ship(5, ("Database/data.db", "good"));
        BuiltInAssets.Install(_ => { });
        Ship(6, ("Database/data.db", "bad"), ("../../outside", "never"));
        Assert.Throws<InvalidDataException>(() => BuiltInAssets.Install(_ => { }));
        Assert.Equal("good", Installed("Database/data.db"));
        Assert.False(File.Exists(Path.Combine(AssetManager.RootPath, "..", "outside")) || BuiltInAssets.IsInstalled);
        BuiltInAssets.Forget();
        Assert.Equal(["Assets"], Directory.GetDirectories(GameFolder.Root, "Assets*").Select(Path.GetFileName));
        // There may be nothing at all yet.
        Directory.Delete(AssetManager.RootPath, recursive: true);
        BuiltInAssets.Forget();
    }
}
