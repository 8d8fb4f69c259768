namespace Kelvarin.Data;

/// <summary>What became of a damaged file. It is kept beside the file until the player has been told.</summary>
/// <param name="File">The full path.</param>
/// <param name="Damage">Why the file couldn't be read, for the log.</param>
/// <param name="Line">The line of the mistake in a text file, from 1; 0 for anything else.</param>
/// <param name="SetAside">The damaged file's new path; null if the file was missing.</param>
/// <param name="Copied">When the copy was made that took its place; null if there was none, and a new file was created.</param>
[Stored]
public readonly partial record struct Repair(string File, string Damage, int Line, string? SetAside, DateTime? Copied)
{
    const string Extension = ".repair";

    /// <summary>Returns the repairs in a folder that the player doesn't know of.</summary>
    public static List<Repair> FindNew(string folder)
    {
        var found = new List<Repair>();
        if (!Directory.Exists(folder)) return found;
        foreach (string note in Directory.GetFiles(folder, "*" + Extension))
        {
            try
            {
                // The folder may have been moved since.
                found.Add(Serializer.Read<Repair>(System.IO.File.ReadAllBytes(note)) with { File = note[..^Extension.Length] });
            }
            catch (StoredException)
            {
                System.IO.File.Delete(note);
            }
        }
        return found;
    }

    internal void Save() => DataFolder.Write(File + Extension, Serializer.Write(this));

    /// <summary>The player has been told.</summary>
    public void Forget() => System.IO.File.Delete(File + Extension);

    public override string ToString() =>
        $"{File} couldn't be read: {Damage}. "
        + (Copied is { } time ? $"A copy from {time:u} has taken its place" : "A new file has taken its place")
        + (SetAside is null ? "." : $", and the old one is now {SetAside}.");
}
