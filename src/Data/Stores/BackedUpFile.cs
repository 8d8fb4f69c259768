namespace Kelvarin.Data;

/// <summary>
/// A file whose loss the player would feel. Copies of its last two good states stay beside it. If it can't be read, it is set aside under
/// another name, and the newest good copy takes its place.
/// </summary>
public sealed class BackedUpFile(string file)
{
    string Newest => Beside("backup1");
    string Older => Beside("backup2");

    /// <summary>Returns "store.backup1.db" for "store.db" and "backup1".</summary>
    string Beside(string kind) => Path.ChangeExtension(file, kind + Path.GetExtension(file));

    /// <summary>
    /// Opens the file, and repairs it first if necessary. The player then finds a <see cref="Repair"/>. Without a good copy, a new file
    /// takes its place.
    /// </summary>
    /// <param name="open">
    /// Reads the file or creates it if there is none. Called again after a <see cref="StoreError.Damaged"/>; any other exception goes on to
    /// the caller, and nothing is replaced.
    /// </param>
    public T Open<T>(Func<T> open)
    {
        StoreException damage;
        if (IsLost) damage = new("it is empty or missing");
        else
        {
            try
            {
                return open();
            }
            catch (Exception e) when (StoreException.ErrorOf(e) == StoreError.Damaged)
            {
                damage = e as StoreException ?? new(e.Message, e);
            }
        }
        try
        {
            return Replace(open, damage, SetAside());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new StoreException($"{file} is damaged and can't be repaired: {e.Message}", e, StoreException.ErrorOf(e));
        }
    }

    /// <summary>A new player has no file, but no copy of it either.</summary>
    bool IsLost => new FileInfo(file) is not { Exists: true, Length: > 0 } && (File.Exists(Newest) || File.Exists(Older));

    /// <summary>Returns the file's new name; null if there is no file.</summary>
    string? SetAside()
    {
        string aside = Beside("broken");
        for (int i = 2; File.Exists(aside) || JournalsOf(aside).Length > 0; i++) aside = Beside($"broken{i}");
        // A database belongs together with its journal, which would corrupt any other.
        foreach (string journal in JournalsOf(file)) File.Move(journal, aside + journal[file.Length..]);
        if (!File.Exists(file)) return null;
        File.Move(file, aside);
        return aside;
    }

    static string[] JournalsOf(string file) => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + "-*");

    T Replace<T>(Func<T> open, StoreException damage, string? setAside)
    {
        foreach (string copy in (string[])[Newest, Older])
        {
            if (!File.Exists(copy)) continue;
            DataFolder.Write(file, File.ReadAllBytes(copy));
            try
            {
                var opened = open();
                Report(new(file, damage.Message, damage.Line, setAside, File.GetLastWriteTimeUtc(copy)));
                return opened;
            }
            catch (StoreException e) when (e.Error == StoreError.Damaged)
            {
                foreach (string journal in JournalsOf(file)) File.Delete(journal);
                File.Delete(file);
            }
        }
        var created = open();
        Report(new(file, damage.Message, damage.Line, setAside, null));
        return created;
    }

    static void Report(Repair repair)
    {
        Log.Warning(repair.ToString());
        repair.Save();
    }

    /// <summary>Copies the file's state, if there is a file. Without room for a copy, the older ones stay.</summary>
    /// <param name="check">Throws if a file can't be read. A copy replaces older ones only after this check.</param>
    /// <param name="copy">Writes the state to a new file, for a file that may change meanwhile.</param>
    public void BackUp(Action<string> check, Action<string>? copy = null)
    {
        try
        {
            if (File.Exists(file)) Copy(check, copy);
        }
        catch (Exception e) when (e is StoreException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{file} can't be backed up: {e.Message}");
        }
    }

    void Copy(Action<string> check, Action<string>? copy)
    {
        string made = Beside("backup");
        File.Delete(made);
        if (copy is null) File.Copy(file, made);
        else copy(made);
        check(made);
        byte[] content = File.ReadAllBytes(made);
        File.Delete(made);
        // A state that hasn't changed leaves the older copy in place.
        if (File.Exists(Newest) && !File.ReadAllBytes(Newest).AsSpan().SequenceEqual(content)) File.Move(Newest, Older, overwrite: true);
        DataFolder.Write(Newest, content);
    }
}
