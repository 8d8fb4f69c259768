using System.Text;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Server;
using Script.AssetManagers;

namespace Kelvarin.Desktop;

/// <summary>Prints what the game has stored, as text that a person can read: <c>./inspect</c>.</summary>
static class Inspector
{
    /// <summary>The argument that begins the program's command line for this.</summary>
    public const string Argument = "--inspect";

    const int ShownBytes = 64;

    const string Usage = """
        ./inspect [--data DIR] [WHAT [KEY]]
          ./inspect                   the tables of the game and of its services, and how many assets there are of each kind
          ./inspect pfb.mailitem      an asset by its key
          ./inspect pfb.              all keys with this prefix
          ./inspect Role              the keys of a table; the server's tables are named after their classes
          ./inspect Role 10000001000  one of its rows
          ./inspect FILE              a file that holds a stored value
        """;

    public static int Run(ReadOnlySpan<string> arguments)
    {
        if (arguments is ["--data", var folder, ..])
        {
            DataFolder.Root = Path.GetFullPath(folder);
            arguments = arguments[2..];
        }
        try
        {
            if (arguments is ["-h" or "--help", ..] || arguments.Length > 2) Console.WriteLine(Usage);
            else if (arguments is [var file] && File.Exists(file)) Print(File.ReadAllBytes(file));
            else if (!Directory.Exists(DataFolder.Root))
                throw new KeyNotFoundException($"The game has not stored anything in {DataFolder.Root} yet");
            else if (arguments is [var key] && key.Contains('.')) PrintAsset(key.ToLowerInvariant());
            else if (arguments is [var table, .. var row]) PrintTable(table, row);
            else PrintOverview();
            return 0;
        }
        catch (Exception e) when (e is StoreException or KeyNotFoundException or InvalidDataException)
        {
            Console.Error.WriteLine(e.Message);
            return 1;
        }
        finally
        {
            Database.Close();
            AssetManager.CloseDatabase();
        }
    }

    static List<StoreKey> AssetKeys()
    {
        AssetManager.InitDatabase();
        return AssetManager.DataBase!.Keys("ResourceMeta");
    }

    static void PrintOverview()
    {
        Console.WriteLine(DataFolder.Root);
        Database.Initialize();
        using var services = new KeyValueStore(ServicesProgram.FolderIn(DataFolder.Root));
        foreach (var store in new[] { Database.Instance, services })
            foreach (string table in store.Tables()) Console.WriteLine($"{table}: {store.Keys(table).Count}");
        foreach (var kind in AssetKeys().GroupBy(key => key.ToString().Split('.')[0])) Console.WriteLine($"{kind.Key}.: {kind.Count()}");
    }

    static void PrintAsset(string key)
    {
        var keys = AssetKeys();
        if (keys.Contains(key))
        {
            using var item = AssetManager.LoadResource(key);
            if (key.StartsWith("txt.", StringComparison.Ordinal)) Console.WriteLine(Encoding.UTF8.GetString(item.Content));
            else Print(item.Content);
            return;
        }
        var like = keys.Where(k => k.ToString().StartsWith(key, StringComparison.Ordinal)).ToList();
        if (like.Count == 0) throw new KeyNotFoundException($"There is no asset \"{key}\" in {DataFolder.Root}");
        like.ForEach(k => Console.WriteLine(k));
    }

    static void PrintTable(string table, ReadOnlySpan<string> row)
    {
        Database.Initialize();
        using var services = new KeyValueStore(ServicesProgram.FolderIn(DataFolder.Root));
        var store = services.Tables().Contains(table) ? services : Database.Instance;
        if (!store.Tables().Contains(table))
        {
            throw new KeyNotFoundException(
                $"There is no table \"{table}\". There are: {string.Join(", ", [.. store.Tables(), .. services.Tables()])}");
        }
        if (row.IsEmpty) store.Keys(table).ForEach(key => Console.WriteLine(key));
        else if (store.Get(table, row[0]) is { } text) Print(text);
        else if (long.TryParse(row[0], out long number) && store.Get(table, number) is { } value) Print(value);
        else throw new KeyNotFoundException($"\"{table}\" has no row {row[0]}");
    }

    /// <summary>Anything else than a stored value shows as its first bytes.</summary>
    static void Print(byte[] data)
    {
        try
        {
            Console.WriteLine(Serializer.Print(data));
        }
        catch (StoredException)
        {
            Console.WriteLine($"{data.Length} bytes that aren't a stored value: "
                + $"{Convert.ToHexString(data.AsSpan(0, Math.Min(data.Length, ShownBytes)))}{(data.Length > ShownBytes ? "…" : "")}");
        }
    }
}
