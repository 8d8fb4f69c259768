using Script.AOT.Jsons;

namespace Kelvarin.Server;

/// <summary>
/// Tells what is new in the game's content: bulletins, each with the items that came with it, from the folder in which the content build
/// publishes them.
/// </summary>
sealed class UpdateService
{
    readonly PublishedUpdate[] _updates;
    readonly Dictionary<string, string> _files = [];

    public UpdateService(string feed)
    {
        _updates = PublishedUpdate.ReadAll(feed);
        // Names come from outside: they are looked up and never become a path. The newest file of a name stays.
        foreach (var update in _updates)
            foreach (string key in (update.Info.Items ?? []).Select(item => item.Name!).Concat(update.Info.Pictures ?? []))
                _files[key] = PublishedUpdate.FileOf(update.Folder, key);
    }

    /// <summary>0 lets the client go on to the login.</summary>
    public object Version => new { State = "SV", Version = _updates.LastOrDefault()?.Version ?? 0 };

    /// <summary>The newest bulletin, with everything that has changed since the installed version.</summary>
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

    /// <summary>Bulletins count from 1, the oldest.</summary>
    public UpdateLog? Bulletin(int id) => (uint)(id - 1) < (uint)_updates.Length && _updates[id - 1] is var (version, info, _)
        ? new() { Version = version, Title = info.Title, Content = info.Content, Pictures = info.Pictures }
        : null;

    /// <summary>An item or a bulletin's picture, as it was packed.</summary>
    public byte[]? File(string name) => _files.TryGetValue(name, out string? file) ? System.IO.File.ReadAllBytes(file) : null;
}
