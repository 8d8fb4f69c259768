using System.IO.Compression;
using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Desktop.Drive;

/// <summary>The built-in archive, unpacked once for all visits of a run that only read it.</summary>
sealed class SharedAssets : IDisposable
{
    readonly string _root;
    readonly string[] _files;

    public SharedAssets(string folder)
    {
        DataFolder.Root = _root = folder;
        ZipFile.ExtractToDirectory(Path.Combine(AssetsDescription.BuiltInPath, "assets"), AssetManager.RootPath);
        AssetsDescription.LoadFromResource().Save();
        _files = Directory.GetFiles(_root, "*", SearchOption.AllDirectories);
        // Held open, so that the games don't compete to create and remove the database's write-ahead log.
        AssetManager.InitDatabase();
    }

    /// <summary>
    /// True when the script skips the launcher at every start. The launcher's update writes to the assets, so other scripts unpack a copy
    /// of their own, as a new player does. So do those that damage files.
    /// </summary>
    public static bool Suits(IEnumerable<Step> script)
    {
        bool isInLauncher = true;
        foreach (string verb in script.Select(step => ScriptFile.Split(step.Source)[0].Text))
        {
            if (verb is "player" or "newcomer" or "gallery") isInLauncher = false;
            else if (verb is "restart") isInLauncher = true;
            else if (verb is "damage" || verb is "tap" or "key" or "repeat" && isInLauncher) return false;
        }
        // Symbolic links need special rights on Windows.
        return !OperatingSystem.IsWindows();
    }

    /// <summary>Makes the assets count as installed in a new data folder.</summary>
    public void LinkInto(string dataFolder)
    {
        foreach (string file in _files)
        {
            string link = Path.Combine(dataFolder, Path.GetRelativePath(_root, file));
            Directory.CreateDirectory(Path.GetDirectoryName(link)!);
            File.CreateSymbolicLink(link, file);
        }
    }

    public void Dispose() => AssetManager.CloseDatabase();
}
