using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>
/// An empty data folder with both databases open, for the current world. Tests without a world share one, so they run one after the other:
/// mark their class <c>[Collection(FreshData.Name)]</c>.
/// </summary>
public sealed class FreshData : IDisposable
{
    public const string Name = "data folder";

    readonly string _folder = Directory.CreateTempSubdirectory("kelvarin").FullName;

    public FreshData()
    {
        GameFolder.Root = _folder;
        Open();
    }

    static void Open()
    {
        Database.PlayerId = 7;
        Database.Initialize();
        AssetManager.InitDatabase();
    }

    static void Close()
    {
        Database.Close();
        AssetManager.CloseDatabase();
    }

    /// <summary>As after a new start of the game.</summary>
    public static void Restart()
    {
        Close();
        Open();
    }

    public void Dispose()
    {
        Close();
        Directory.Delete(_folder, recursive: true);
    }
}
