using System.IO.Compression;
using Kelvarin.Data;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// The files that ship with the program: "assets", a zip of the database and the plain files of "content/original", and the description by
/// which the game knows whether it has unpacked this archive.
/// </summary>
sealed class Archive(Workspace workspace, string folder)
{
    const string Name = "assets", Description = "bin.assetsdescription", Original = "original";
    const string LoginSource = Original + "/LoginConfig.json";

    readonly LoginConfig _login = Login(workspace);

    string File => Path.Combine(folder, Name);

    public IReadOnlyList<string> PlainFiles { get; } = workspace.Content.Files(Original, "*");

    /// <summary>Where the build keeps the pictures shown before the archive is unpacked.</summary>
    public static string LoosePictures => Path.Combine(AssetManager.RootPath, "Loose");

    public bool Exists(long version)
    {
        AssetsDescription.BuiltInPath = folder;
        return System.IO.File.Exists(File) && System.IO.File.Exists(Path.Combine(folder, Description))
            && AssetsDescription.LoadFromResource().LastUpdateTime == version;
    }

    public void Write(long version)
    {
        Directory.CreateDirectory(folder);
        string made = File + ".new";
        System.IO.File.Delete(made);
        using (var zip = ZipFile.Open(made, ZipArchiveMode.Create))
        {
            // The database's blobs are already compressed.
            foreach (string file in Directory.EnumerateFiles(AssetManager.ResourcePath, "*.db"))
                zip.CreateEntryFromFile(file, $"Database/{Path.GetFileName(file)}", CompressionLevel.NoCompression);
            foreach (string file in PlainFiles)
                if (file != LoginSource)
                {
                    zip.CreateEntryFromFile(workspace.Content.FullPath(file), "Original" + file[Original.Length..],
                        CompressionLevel.NoCompression);
                }
            if (Directory.Exists(AssetManager.VideoPath))
                foreach (string film in Directory.EnumerateFiles(AssetManager.VideoPath))
                    zip.CreateEntryFromFile(film, $"Original/Video/{Path.GetFileName(film)}", CompressionLevel.NoCompression);
            using var login = zip.CreateEntry("Original/bin.loginconfig").Open();
            login.Write(DatabaseHelper.Serialize(_login));
        }
        System.IO.File.Move(made, File, overwrite: true);
        foreach (string picture in Directory.EnumerateFiles(LoosePictures))
            System.IO.File.Copy(picture, Path.Combine(folder, Path.GetFileName(picture)), overwrite: true);
        System.IO.File.WriteAllBytes(Path.Combine(folder, Description),
            DatabaseHelper.Serialize(new AssetsDescription { LastUpdateTime = version }));
    }

    /// <summary>Addresses of the services, until the program that starts them writes its own.</summary>
    static LoginConfig Login(Workspace workspace)
    {
        var login = new LoginConfig();
        var reader = new TableReader(new StoredText());
        if (workspace.Content.Has(LoginSource)) reader.Read(login, workspace.Content.ReadBytes(LoginSource));
        foreach (var mistake in reader.Errors) workspace.Problems.Add(new(LoginSource, mistake.Line), mistake.Message);
        return login;
    }
}
