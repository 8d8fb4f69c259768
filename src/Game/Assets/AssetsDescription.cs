namespace Script.AssetManagers;

/// <summary>Identifies the installed built-in assets. If its version differs from the program's, they must be unpacked again.</summary>
public partial class AssetsDescription
{
    const string FileName = "bin.assetsdescription";

    [Stored] public long LastUpdateTime;

    /// <summary>The folder of the content that ships with the program.</summary>
    public static string BuiltInPath { get; set; } = Path.Combine(AppContext.BaseDirectory, "BuiltIn");

    /// <summary>Without this file the assets count as not installed.</summary>
    public static string InstalledFile => Path.Combine(AssetManager.OriginalPath, FileName);

    public static AssetsDescription LoadFromResource() =>
        DatabaseHelper.Deserialize<AssetsDescription>(File.ReadAllBytes(Path.Combine(BuiltInPath, FileName)));

    /// <summary>Returns null if the assets haven't been unpacked or the file is corrupt; they must then be unpacked.</summary>
    public static AssetsDescription? LoadFromOriginal()
    {
        string file = InstalledFile;
        try
        {
            return File.Exists(file) ? DatabaseHelper.Deserialize<AssetsDescription>(File.ReadAllBytes(file)) : null;
        }
        catch (StoredException)
        {
            return null;
        }
    }

    public void Save()
    {
        Directory.CreateDirectory(AssetManager.OriginalPath);
        DataFolder.Write(InstalledFile, DatabaseHelper.Serialize(this));
    }
}
