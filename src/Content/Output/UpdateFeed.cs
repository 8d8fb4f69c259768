using System.Text.Json;
using Kelvarin.Rules;
using Script.AOT.Jsons;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// The update for players with an older archive, as a <see cref="PublishedUpdate"/>. Title, text and pictures come from the newest
/// bulletin.
/// </summary>
static class UpdateFeed
{
    /// <param name="since">Unix seconds: the version that the players have.</param>
    public static void Write(Workspace workspace, string folder, long since)
    {
        AssetManager.InitDatabase(isArchive: true);
        var changed = workspace.Assets.All.Select(asset => (asset.Key, Time: AssetManager.GetResourceUpdateTime(asset.Key)))
            .Where(asset => asset.Time > since)
            .OrderBy(asset => asset.Key, StringComparer.Ordinal)
            .ToArray();
        if (changed.Length > 0) Publish(folder, changed.Max(asset => asset.Time), new ServiceData(workspace, folder).Latest, changed);
        AssetManager.CloseDatabase();
        Console.WriteLine($"Content: {changed.Length} assets for the update service");
    }

    /// <summary>Writes the folder of one version, while the database is open.</summary>
    public static void Publish(string feed, long version, UpdateInfo update, IEnumerable<(string Key, long Version)> items)
    {
        string target = Path.Combine(feed, $"{version}");
        Directory.CreateDirectory(target);
        var pictures = Task.Run(() =>
            Parallel.ForEach(update.Pictures?.Except(items.Select(item => item.Key)) ?? [], key => Pack(target, key)));
        update.Items = [.. items.AsParallel()
            .AsOrdered()
            .Select(item => new UpdateItem { Name = item.Key, Version = item.Version, Size = Pack(target, item.Key) })];
        pictures.Wait();
        File.WriteAllText(Path.Combine(target, PublishedUpdate.List), JsonSerializer.Serialize(update));
    }

    static int Pack(string folder, string key)
    {
        byte[] packed = Game.Gzip.Zip(AssetManager.LoadResource(key).Content);
        File.WriteAllBytes(PublishedUpdate.FileOf(folder, key), packed);
        return packed.Length;
    }
}
