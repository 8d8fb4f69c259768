using System.Text.Json;
using Script.AOT.Jsons;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// What players download who have an older archive: a folder named after the version, with "update.json" (an <see cref="UpdateInfo"/>) and
/// each changed asset packed with gzip, named by its key. Title, text and pictures of the notice come from "content/update.json".
/// </summary>
static class Feed
{
    const string Notice = "update.json";

    /// <param name="since">Unix seconds: the version that the players have.</param>
    public static void Write(ContentFolder content, IEnumerable<string> keys, string folder, long since)
    {
        AssetManager.InitDatabase();
        var changed = keys.Select(key => (Key: key, Time: AssetManager.GetResourceUpdateTime(key))).Where(asset => asset.Time > since).OrderBy(asset => asset.Key, StringComparer.Ordinal).ToArray();
        var update = content.Has(Notice) ? JsonSerializer.Deserialize<UpdateInfo>(content.ReadText(Notice))! : new UpdateInfo();
        if (changed.Length > 0)
        {
            string target = Path.Combine(folder, $"{changed.Max(asset => asset.Time)}");
            Directory.CreateDirectory(target);
            update.Items = [.. changed.AsParallel().AsOrdered().Select(asset =>
            {
                byte[] packed = Game.Gzip.Zip(AssetManager.LoadResource(asset.Key).Content);
                File.WriteAllBytes(Path.Combine(target, FileName(asset.Key)), packed);
                return new UpdateItem { Name = asset.Key, Version = asset.Time, Size = packed.Length };
            })];
            File.WriteAllText(Path.Combine(target, Notice), JsonSerializer.Serialize(update));
        }
        AssetManager.DataBase!.CloseAsArchive();
        AssetManager.CloseDatabase();
        Console.WriteLine($"Content: {changed.Length} assets for the update service");
    }

    /// <summary>A key may hold characters that files can't.</summary>
    static string FileName(string key) => Uri.EscapeDataString(key) + ".gz";
}
