using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Game;

/// <summary>A square picture of the map: level z has 2^z columns and rows.</summary>
readonly record struct TileId(int Level, int Column, int Row);

/// <summary>
/// The pictures of a tile server, kept in memory and on disk. One that can't be loaded is asked for again after a while; until then it is
/// missing.
/// </summary>
sealed class MapTiles : IDisposable
{
    public const int MaxLevel = 19;

    /// <summary>Pixels; servers send 256 or 512.</summary>
    const int MaxSide = 1024;

    const int MaxBytes = 2_000_000, MaxLoading = 12, MaxInMemory = 120;

    /// <summary>The wait after the first failure of a tile. Each further one makes it four times as long, up to the longest.</summary>
    const double FirstRetry = 2, LongestRetry = 60;

    /// <summary>After this, a picture on disk is loaded again, and deleted if it isn't used for twice as long.</summary>
    static readonly TimeSpan MaxAge = TimeSpan.FromDays(30), Timeout = TimeSpan.FromSeconds(10);

    readonly Dictionary<TileId, Tile> _tiles = [];
    readonly string _address, _folder;
    int _loading;
    bool _isDisposed;

    /// <param name="address">With <c>{z}</c>, <c>{x}</c> and <c>{y}</c>.</param>
    /// <param name="folder">Holds a folder for each server.</param>
    public MapTiles(string address, string folder)
    {
        _address = address;
        _folder = Path.Combine(folder, Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(address)))[..16]);
        ThreadPool.UnsafeQueueUserWorkItem(DeleteOld, folder, preferLocal: false);
    }

    /// <summary>Whether an address from the settings can name a tile server.</summary>
    public static bool IsAddress(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.Scheme is "http" or "https"
        && address.Contains("{z}") && address.Contains("{x}") && address.Contains("{y}");

    public sealed class Tile
    {
        /// <summary>Null while it is missing.</summary>
        public Texture? Texture;

        /// <summary>When it was last shown, and when it arrived or failed, in the time of the caller.</summary>
        public double LastUse, Since;

        /// <summary>When to ask for it again, in the same time.</summary>
        public double Retry;
        public int Failures;
        public bool IsLoading;
    }

    /// <summary>Returns a tile, and starts loading it if it is missing.</summary>
    /// <param name="now">Seconds.</param>
    public Tile Get(TileId id, double now)
    {
        if (!_tiles.TryGetValue(id, out var tile)) _tiles[id] = tile = new();
        tile.LastUse = now;
        bool isDue = tile is { Texture: null, IsLoading: false } && now >= tile.Retry;
        if (isDue && _loading < MaxLoading) Load(id, tile, now);
        return tile;
    }

    async void Load(TileId id, Tile tile, double now)
    {
        tile.IsLoading = true;
        _loading++;
        long start = System.Diagnostics.Stopwatch.GetTimestamp();
        var texture = await Task.Run(() => Read(id));
        _loading--;
        tile.IsLoading = false;
        tile.Since = now + System.Diagnostics.Stopwatch.GetElapsedTime(start).TotalSeconds;
        if (texture is null) tile.Retry = tile.Since + Math.Min(FirstRetry * Math.Pow(4, tile.Failures++), LongestRetry);
        if (_isDisposed) texture?.Dispose();
        else tile.Texture = texture;
        Trim();
    }

    /// <summary>Drops the tiles that were shown longest ago.</summary>
    void Trim()
    {
        if (_tiles.Count <= MaxInMemory) return;
        var oldest = _tiles.Where(tile => !tile.Value.IsLoading).OrderBy(tile => tile.Value.LastUse).Take(_tiles.Count - MaxInMemory);
        foreach (var (id, tile) in oldest.ToArray())
        {
            tile.Texture?.Dispose();
            _tiles.Remove(id);
        }
    }

    async Task<Texture?> Read(TileId id)
    {
        string file = Path.Combine(_folder, $"{id.Level}", $"{id.Column}", $"{id.Row}");
        var saved = ReadSaved(id, file, out bool isOld);
        if (saved is not null && !isOld) return saved;
        try
        {
            string address = _address.Replace("{z}", $"{id.Level}").Replace("{x}", $"{id.Column}").Replace("{y}", $"{id.Row}");
            byte[] picture = await Web.GetForeign(new(address), MaxBytes, Timeout);
            if (Pictures.TryRead($"{id}", picture, MaxSide) is not { } texture) return saved;
            Save(file, picture);
            saved?.Dispose();
            return texture;
        }
        catch (Exception e) when (e is HttpRequestException or UriFormatException)
        {
            return saved;
        }
    }

    static Texture? ReadSaved(TileId id, string file, out bool isOld)
    {
        isOld = false;
        try
        {
            if (!File.Exists(file)) return null;
            isOld = DateTime.UtcNow - File.GetLastWriteTimeUtc(file) > MaxAge;
            return Pictures.TryRead($"{id}", File.ReadAllBytes(file), MaxSide);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    /// <summary>A picture that can't be saved, on a full disk for example, is loaded again next time.</summary>
    static void Save(string file, byte[] picture)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file + ".new", picture);
            File.Move(file + ".new", file, overwrite: true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
        }
    }

    static void DeleteOld(string folder)
    {
        try
        {
            if (!Directory.Exists(folder)) return;
            var limit = DateTime.UtcNow - 2 * MaxAge;
            foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
                if (File.GetLastWriteTimeUtc(file) < limit) File.Delete(file);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
        }
    }

    public void Dispose()
    {
        _isDisposed = true;
        foreach (var tile in _tiles.Values) tile.Texture?.Dispose();
    }
}
