using System.Text.Json;
using System.Text.Json.Serialization;
using Kelvarin.Data;
using Kelvarin.Game;
using Kelvarin.Rules;
using Script.AOT.Jsons;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// What the game's own services read, beside the archive: all tables in one file, and in "updates" the bulletins of "content/updates" with
/// the items that they name. The newest is newer than the archive, so that every new installation has something to download.
/// </summary>
sealed class ServiceData(Workspace workspace, string folder)
{
    const string Updates = "updates", Stamp = "news";
    const int Week = 7 * 86400;

    static readonly JsonSerializerOptions _jsonOptions = new()
    {
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    readonly Lazy<UpdateInfo[]> _bulletins =
        new(() => [.. workspace.Content.Files(Updates, "*.json").Select(file => Read(workspace, file)).OfType<UpdateInfo>()]);

    /// <summary>The newest bulletin, or an empty one.</summary>
    public UpdateInfo Latest => _bulletins.Value.LastOrDefault() ?? new();

    /// <summary>Reports bulletins that are unreadable or reference missing assets.</summary>
    public void Check() => _ = _bulletins.Value;

    /// <summary>What the last run made: one line for the bulletins, one for the tables.</summary>
    string[] Made => File.Exists(Path.Combine(folder, Stamp)) ? File.ReadAllLines(Path.Combine(folder, Stamp)) : [];

    public bool Exists(long version) => Made is [var bulletins, _] && bulletins == StampOf(version);

    string StampOf(long version) =>
        string.Join(' ', workspace.Content.Files(Updates, "*.json").Select(workspace.Content.Hash).Append($"{version}"));

    public void Write(long version)
    {
        Directory.CreateDirectory(folder);
        AssetManager.InitDatabase(isArchive: true);
        var tables = Task.Run(WriteTables);
        string feed = Path.Combine(folder, Updates);
        if (Directory.Exists(feed)) Directory.Delete(feed, recursive: true);
        var bulletins = _bulletins.Value;
        Parallel.For(0, bulletins.Length, i =>
        {
            long time = version + 1 - (bulletins.Length - 1 - i) * Week;
            // After an error in a drawing, the first archive may lack an asset.
            if (Named(bulletins[i]).All(key => AssetManager.GetResourceUpdateTime(key) > 0))
                UpdateFeed.Publish(feed, time, bulletins[i], [.. (bulletins[i].Items ?? []).Select(item => (item.Name!, time))]);
        });
        string stamp = $"{StampOf(version)}\n{tables.Result}\n";
        AssetManager.CloseDatabase();
        File.WriteAllText(Path.Combine(folder, Stamp), stamp);
    }

    /// <summary>Writes the tables only if one has changed, and returns a stamp that changes with them.</summary>
    string WriteTables()
    {
        var tables = workspace.Assets.All.OfType<TableAsset>()
            .Select(table => (table.Key, Time: AssetManager.GetResourceUpdateTime(table.Key)))
            .Where(table => table.Time > 0)
            .Order()
            .ToArray();
        string stamp = $"{tables.Length} {tables.Select(table => table.Time).DefaultIfEmpty().Max()}";
        if (Made is [_, var made] && made == stamp) return stamp;
        new TableFile
        {
            Tables = [.. tables.Select(table => DatabaseHelper.Deserialize<object>(AssetManager.LoadResource(table.Key).Content))
                .Where(table => table is not FrameAnimationCfg)],
        }.Write(folder);
        return stamp;
    }

    static IEnumerable<string> Named(UpdateInfo bulletin) =>
        [.. (bulletin.Items ?? []).Select(item => item.Name!), .. bulletin.Pictures ?? []];

    static UpdateInfo? Read(Workspace workspace, string file)
    {
        try
        {
            var bulletin = JsonSerializer.Deserialize<UpdateInfo>(workspace.Content.ReadText(file), _jsonOptions)
                ?? throw new JsonException("it must start with {");
            if (bulletin.Items?.Any(item => item?.Name is null) == true || bulletin.Pictures?.Any(picture => picture is null) == true)
                throw new JsonException("each item and picture needs its name");
            foreach (string key in Named(bulletin))
            {
                if (workspace.Assets.Find(key) is not null) continue;
                int line = Array.FindIndex(workspace.Content.ReadText(file).Split('\n'),
                    text => text.Contains($"\"{key}\"", StringComparison.Ordinal)) + 1;
                workspace.Problems.Add(new(file, line),
                    $"there is no asset \"{key}\".{Spelling.Suggest(key, workspace.Assets.All.Select(asset => asset.Key))}");
            }
            return bulletin;
        }
        catch (JsonException e)
        {
            workspace.Problems.Add(new(file, (int)(e.LineNumber ?? 0) + 1), $"invalid bulletin: {e.Message.Split(" Path:")[0]}");
            return null;
        }
    }
}
