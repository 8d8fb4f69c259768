using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>Serves content updates: bulletins and their items, from the folder in which the content build publishes them.</summary>
sealed class UpdateService
{
    readonly PublishedUpdate[] _updates;
    readonly Dictionary<string, string> _files = [];

    public UpdateService(string feed)
    {
        _updates = PublishedUpdate.ReadAll(feed);
        // Requested names are untrusted, so they are looked up here and never used as paths. The newest file of a name wins.
        foreach (var update in _updates)
            foreach (string key in (update.Info.Items ?? []).Select(item => item.Name!).Concat(update.Info.Pictures ?? []))
                _files[key] = PublishedUpdate.FileOf(update.Folder, key);
    }

    /// <summary>The newest content version; 0 lets the client continue to the login.</summary>
    public object Version => new { State = "SV", Version = _updates.LastOrDefault()?.Version ?? 0 };

    /// <summary>Returns the newest bulletin with all items changed since the installed version.</summary>
    public UpdateInfo? Since(long installed) => _updates is [.., { Info: var newest }]
        ? new()
        {
            Id = _updates.Length,
            Title = newest.Title,
            Content = newest.Content,
            Pictures = newest.Pictures,
            Items = ItemsSince(installed),
        }
        : null;

    UpdateItem[] ItemsSince(long installed) =>
        [.. _updates.Where(update => update.Version > installed)
            .SelectMany(update => update.Info.Items ?? [])
            .GroupBy(item => item.Name)
            .Select(versions => versions.Last())];

    /// <summary>Returns a bulletin by id; the oldest is 1.</summary>
    public UpdateLog? Bulletin(int id) => (uint)(id - 1) < (uint)_updates.Length && _updates[id - 1] is var (version, info, _)
        ? new() { Version = version, Title = info.Title, Content = info.Content, Pictures = info.Pictures }
        : null;

    /// <summary>Returns the compressed bytes of an item or a bulletin's picture.</summary>
    public byte[]? File(string name) => _files.TryGetValue(name, out string? file) ? System.IO.File.ReadAllBytes(file) : null;
}
