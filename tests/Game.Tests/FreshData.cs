using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Game.Tests;

/// <summary>
/// An empty data folder with both databases open. The folder is the same for the whole process, so such tests run one after the other:
/// mark their class <c>[Collection(FreshData.Name)]</c>.
/// </summary>
[CollectionDefinition(Name, DisableParallelization = true)]
public sealed class FreshData : IDisposable
{
    public const string Name = "data folder";

    readonly string _before = DataFolder.Root;

    public FreshData()
    {
        DataFolder.Root = Directory.CreateTempSubdirectory("kelvarin").FullName;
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
        Directory.Delete(DataFolder.Root, recursive: true);
        DataFolder.Root = _before;
    }
}
