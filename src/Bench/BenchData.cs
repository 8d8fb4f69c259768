using System.IO.Compression;
using Kelvarin.Data;
using Kelvarin.Engine;

namespace Kelvarin.Bench;

static class BenchData
{
    /// <summary>Unpacks the game's assets into a new data folder, which the caller deletes, and prints the log.</summary>
    public static void Install()
    {
        DataFolder.Root = Directory.CreateTempSubdirectory("kelvarin-bench").FullName;
        Log.MessageLogged += entry => Console.Error.WriteLine(entry.Message);
        string archive = Path.Combine(ServicesProcess.GameFolder, "BuiltIn", "assets");
        ZipFile.ExtractToDirectory(archive, Path.Combine(DataFolder.Root, "Assets"));
    }
}
