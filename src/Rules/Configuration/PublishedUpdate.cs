using System.Globalization;
using System.Text.Json;
using Script.AOT.Jsons;

namespace Kelvarin.Rules;

/// <summary>
/// One update as the content build publishes it: a folder named after the version, with "update.json" (an <see cref="UpdateInfo"/>) and
/// each item and picture packed with gzip, named by its key.
/// </summary>
public sealed record PublishedUpdate(long Version, UpdateInfo Info, string Folder)
{
    public const string List = "update.json";

    /// <summary>Returns the published updates, oldest first; empty if there are none.</summary>
    public static PublishedUpdate[] ReadAll(string feed) => !Directory.Exists(feed) ? [] :
        [.. from folder in Directory.GetDirectories(feed)
            let version = long.Parse(Path.GetFileName(folder), CultureInfo.InvariantCulture)
            orderby version
            select new PublishedUpdate(
                version, JsonSerializer.Deserialize<UpdateInfo>(File.ReadAllBytes(Path.Combine(folder, List)))!, folder)];

    /// <summary>Escapes the key, which may contain characters that are invalid in file names.</summary>
    public static string FileOf(string folder, string key) => Path.Combine(folder, Uri.EscapeDataString(key) + ".gz");
}
