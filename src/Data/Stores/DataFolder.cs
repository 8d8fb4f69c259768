namespace Kelvarin.Data;

/// <summary>The folder of all data that the game keeps on this machine.</summary>
public static class DataFolder
{
    /// <summary>
    /// May not exist yet, and can't always be created: the user of a service may have no home. To use another folder, set this once at
    /// start-up, before anything is read or written.
    /// </summary>
    public static string Root { get; set; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify),
        "Kelvarin");

    /// <summary>Creates a folder that only the current user can read, because it holds logins, chats and service keys.</summary>
    public static void Create(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }

    /// <summary>
    /// Replaces a small file as a whole: neither a killed process nor a power failure leaves half of it. Only the current user can read it.
    /// </summary>
    public static void Write(string file, ReadOnlySpan<byte> content)
    {
        string made = file + ".new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream(made, options))
        {
            stream.Write(content);
            // Otherwise the disk may rename the file before it has its content.
            stream.Flush(flushToDisk: true);
        }
        File.Move(made, file, overwrite: true);
    }
}
