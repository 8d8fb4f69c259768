using System.IO.Compression;
using Kelvarin.Data;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// What ships with the program: "assets", a zip of the asset folder with the database and the plain files of "content/original", and the
/// description that tells the game whether it has unpacked this one.
/// </summary>
sealed class Archive(ContentFolder content, string folder)
{
    const string Name = "assets", Description = "bin.assetsdescription", Original = "original";

    string File => Path.Combine(folder, Name);

    /// <summary>Where the build keeps what is seen before the archive is unpacked.</summary>
    public static string LoosePictures => Path.Combine(AssetManager.RootPath, "Loose");

    public bool IsThere(long version)
    {
        AssetsDescription.BuiltInPath = folder;
        return System.IO.File.Exists(File) && System.IO.File.Exists(Path.Combine(folder, Description)) && AssetsDescription.LoadFromResource().LastUpdateTime == version;
    }

    public void Write(long version)
    {
        Directory.CreateDirectory(folder);
        string made = File + ".new";
        System.IO.File.Delete(made);
        using (var zip = ZipFile.Open(made, ZipArchiveMode.Create))
        {
            // The database has packed its blobs already.
            foreach (string file in Directory.EnumerateFiles(AssetManager.ResourcePath))
                zip.CreateEntryFromFile(file, $"Database/{Path.GetFileName(file)}", CompressionLevel.NoCompression);
            foreach (string file in content.Files(Original, "*"))
                if (!file.EndsWith(".json", StringComparison.Ordinal)) zip.CreateEntryFromFile(content.FullPath(file), "Original" + file[Original.Length..], CompressionLevel.NoCompression);
            if (Directory.Exists(AssetManager.VideoPath))
                foreach (string film in Directory.EnumerateFiles(AssetManager.VideoPath)) zip.CreateEntryFromFile(film, $"Original/Video/{Path.GetFileName(film)}", CompressionLevel.NoCompression);
            using var login = zip.CreateEntry("Original/bin.loginconfig").Open();
            login.Write(DatabaseHelper.Serialize(Login()));
        }
        System.IO.File.Move(made, File, overwrite: true);
        foreach (string picture in Directory.EnumerateFiles(LoosePictures)) System.IO.File.Copy(picture, Path.Combine(folder, Path.GetFileName(picture)), overwrite: true);
        System.IO.File.WriteAllBytes(Path.Combine(folder, Description), DatabaseHelper.Serialize(new AssetsDescription { LastUpdateTime = version }));
    }

    /// <summary>Addresses of the services, until the program that starts them writes its own.</summary>
    LoginConfig Login()
    {
        var login = new LoginConfig();
        const string file = Original + "/LoginConfig.json";
        if (content.Has(file)) new TableReader(new StoredText()).Read(login, content.ReadBytes(file));
        return login;
    }
}
