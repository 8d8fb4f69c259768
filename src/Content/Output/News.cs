using System.Text.Json;
using Kelvarin.Game;
using Kelvarin.Rules;
using Script.AOT.Jsons;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// What the game's own services read, beside the archive: all tables in one file, and in "updates" the bulletins of "content/updates" with the items that
/// they name. The newest is newer than the archive, so that every new installation has something to download.
/// </summary>
sealed class News(Workspace workspace, string folder)
{
    const string Updates = "updates", Stamp = "news";
    const int Week = 7 * 86400;

    /// <summary>The oldest first. Items stand there with their names only.</summary>
    public static IEnumerable<UpdateInfo> Bulletins(ContentFolder content) =>
        content.Files(Updates, "*.json").Select(file => JsonSerializer.Deserialize<UpdateInfo>(content.ReadBytes(file))!);

    public bool IsThere(long version) => File.Exists(Path.Combine(folder, Stamp)) && File.ReadAllText(Path.Combine(folder, Stamp)) == StampOf(version);

    string StampOf(long version) => string.Join(' ', workspace.Content.Files(Updates, "*.json").Select(workspace.Content.Fingerprint).Append($"{version}"));

    public void Write(long version)
    {
        AssetManager.InitDatabase();
        var there = workspace.Assets.All.Select(asset => asset.Key).Where(key => AssetManager.GetResourceUpdateTime(key) > 0).ToHashSet();
        new TableFile { Tables = [.. there.Where(key => key.StartsWith("cfg.", StringComparison.Ordinal)).Order().Select(Table).Where(table => table is not FrameAnimationCfg)] }.Write(folder);

        string feed = Path.Combine(folder, Updates);
        if (Directory.Exists(feed)) Directory.Delete(feed, recursive: true);
        var bulletins = Bulletins(workspace.Content).ToArray();
        for (int i = 0; i < bulletins.Length; i++)
        {
            long time = version + 1 - (bulletins.Length - 1 - i) * Week;
            string[] named = [.. (bulletins[i].Items ?? []).Select(item => item.Name!), .. bulletins[i].Pictures ?? []];
            foreach (string key in named.Where(key => !there.Contains(key))) workspace.Problems.Add(new($"{Updates}/{i + 1}.json", 0), $"there is no asset \"{key}\"");
            if (named.All(there.Contains)) Feed.Publish(feed, time, bulletins[i], [.. (bulletins[i].Items ?? []).Select(item => (item.Name!, time))]);
        }
        AssetManager.DataBase!.CloseAsArchive();
        AssetManager.CloseDatabase();
        File.WriteAllText(Path.Combine(folder, Stamp), StampOf(version));
    }

    static object Table(string key) => DatabaseHelper.Deserialize<object>(AssetManager.LoadResource(key).Content);
}
