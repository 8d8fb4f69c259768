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
        StoreException? damage = null;
        // A read that failed only once must not cost the last session.
        for (int attempt = 0; attempt < 2 && !IsLost; attempt++)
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
        damage ??= new("it is empty or missing");
        string aside = Beside("broken");
        for (int i = 2; File.Exists(aside) || JournalsOf(aside).Length > 0; i++) aside = Beside($"broken{i}");
        try
        {
            Move(file, aside);
            return Replace(open, damage, aside);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new StoreException($"{file} is damaged and can't be repaired: {e.Message}", e, StoreException.ErrorOf(e));
        }
    }

    /// <summary>A new player has no file, but no copy of it either.</summary>
    bool IsLost => !HasContent(file) && (File.Exists(Newest) || File.Exists(Older));

    /// <summary>To SQLite, an empty file is a good database without tables.</summary>
    static bool HasContent(string path) => new FileInfo(path) is { Exists: true, Length: > 0 };

    T Replace<T>(Func<T> open, StoreException damage, string aside)
    {
        var repair = new Repair(file, damage.Message, damage.Line, File.Exists(aside) ? aside : null, Copied: null);
        try
        {
            foreach (string copy in (string[])[Newest, Older])
            {
                if (!HasContent(copy)) continue;
                try
                {
                    return Open(open, repair with { Copied = File.GetLastWriteTimeUtc(copy) }, copy);
                }
                catch (Exception e) when (StoreException.ErrorOf(e) == StoreError.Damaged)
                {
                    Delete();
                }
            }
            return Open(open, repair, copy: null);
        }
        catch (Exception e) when (e is StoreException or IOException or UnauthorizedAccessException)
        {
            // The disk may be full. The next start finds everything as it was, and tries again.
            repair.Forget();
            Delete();
            Move(aside, file);
            throw;
        }
    }

    T Open<T>(Func<T> open, Repair repair, string? copy)
    {
        // Saved first, so that the player is told even if the process is killed meanwhile.
        repair.Save();
        if (copy is not null) DataFolder.Write(file, File.ReadAllBytes(copy));
        var opened = open();
        Log.Warning(repair.ToString());
        return opened;
    }

    /// <summary>A database belongs together with its journals, which would corrupt any other.</summary>
    static string[] JournalsOf(string file) => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + "-*");

    static void Move(string from, string to)
    {
        foreach (string journal in JournalsOf(from)) File.Move(journal, to + journal[from.Length..]);
        if (File.Exists(from)) File.Move(from, to);
    }

    void Delete()
    {
        foreach (string journal in JournalsOf(file)) File.Delete(journal);
        File.Delete(file);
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
        try
        {
            File.Delete(made);
            if (copy is null) File.Copy(file, made);
            else copy(made);
            check(made);
            byte[] content = File.ReadAllBytes(made);
            // Flushed before the older copies move.
            DataFolder.Write(made, content);
            if (HasContent(Newest) && IsOlderState(Newest, content, check)) File.Move(Newest, Older, overwrite: true);
            File.Move(made, Newest, overwrite: true);
        }
        finally
        {
            File.Delete(made);
        }
    }

    /// <summary>False for a copy of the same state and for one that has been damaged since: neither may replace the older copy.</summary>
    static bool IsOlderState(string copy, byte[] now, Action<string> check)
    {
        try
        {
            check(copy);
            return !File.ReadAllBytes(copy).AsSpan().SequenceEqual(now);
        }
        catch (Exception e) when (StoreException.ErrorOf(e) == StoreError.Damaged)
        {
            return false;
        }
    }
}
