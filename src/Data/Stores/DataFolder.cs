namespace Kelvarin.Data;

/// <summary>Where everything lies that the game keeps on this machine.</summary>
public static class DataFolder
{
    /// <summary>Set once at the start, before anything is read or written, to play with other data.</summary>
    public static string Root { get; set; } =
        Path.Combine(
            Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "Kelvarin");

    /// <summary>Makes a folder that nobody else on the machine can look into: logins, chats and codes of services lie there.</summary>
    public static void Create(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
    }
}
