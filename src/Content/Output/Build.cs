using System.Collections.Concurrent;
using System.Diagnostics;
using Kelvarin.Data;
using Kelvarin.Game;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// Compiles what has changed since the last build and packs the game's archive. After a content error nothing is written, so the last good
/// archive stays; if there is no archive yet, one is made from the valid assets.
/// </summary>
public sealed class Build(Workspace workspace, string workFolder, string outFolder)
{
    readonly Stopwatch _clock = Stopwatch.StartNew();

    string StateFile => Path.Combine(workFolder, BuildState.FileName);

    /// <summary>Returns false on errors, which are in the workspace's problems.</summary>
    public bool Run()
    {
        using var turn = WaitForTurn();
        DataFolder.Root = workFolder;
        var state = BuildState.Load(StateFile);
        var content = workspace.Content;
        var (prints, origins) = Fingerprints(state);
        var changed = workspace.Assets.All.Where(asset => state.Assets.GetValueOrDefault(asset.Key) != prints[asset.Key]).ToArray();
        string[] gone = [.. state.Assets.Keys.Where(key => !prints.ContainsKey(key))];

        bool concernsTables = changed.Any(asset => asset is TableAsset) || gone.Length > 0;
        // The checks below need every table.
        if (concernsTables) Task.Run(() => new CompiledTables(workspace));
        var made = Compile(changed);
        var news = new ServiceData(workspace, outFolder);
        news.Check();
        if (concernsTables && workspace.Assets.All.Any(asset => asset is TableAsset))
        {
            TableRules.Check(workspace);
            TableRules.CheckNames(workspace);
        }
        if (changed.Length > 0 || gone.Length > 0) TemplateUses.Check(workspace, changed);
        var archive = new Archive(workspace, outFolder);
        foreach (string file in content.UnusedFiles())
            workspace.Problems.Add(
                new(file, 0), "this file is unused: give it a folder and an extension listed in docs/content.md, or delete it");
        string plain = content.Hash(archive.PlainFiles, [.. archive.PlainFiles]);
        bool isGood = workspace.Problems.IsEmpty;
        bool isSame = changed.Length == 0 && gone.Length == 0 && plain == state.Plain;
        bool isThere = archive.Exists(state.Version);
        if (isGood ? isThere && isSame : isThere || state.Assets.Count > 0)
        {
            // The last good build may have been one for another configuration.
            if (!isThere) archive.Write(state.Version);
            if (!news.Exists(state.Version)) news.Write(state.Version);
            if (isGood && origins.Except(state.Origins).Any())
            {
                state.Origins = origins;
                state.Save(StateFile);
            }
            return isGood;
        }

        if (!isSame)
        {
            state.Version = Math.Max(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), state.Version + 1);
            Store(made, gone, state.Version);
        }
        Parallel.Invoke(() => archive.Write(state.Version), () => news.Write(state.Version));
        state.Assets.Clear();
        (state.Origins, state.Plain) = (origins, plain);
        if (isGood)
            foreach (var (key, print) in prints) state.Assets.Add(key, print);
        state.Save(StateFile);
        Console.WriteLine($"Content: {changed.Length} of {prints.Count} assets compiled in {_clock.Elapsed.TotalSeconds:0.0} s");
        return isGood;
    }

    /// <summary>Builds for Debug and Release share their work and may run at the same time.</summary>
    FileStream WaitForTurn()
    {
        Directory.CreateDirectory(workFolder);
        while (true)
        {
            try
            {
                return new FileStream(Path.Combine(workFolder, "turn"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (_clock.Elapsed < TimeSpan.FromMinutes(5))
            {
                Thread.Sleep(50);
            }
        }
    }

    (ConcurrentDictionary<string, string> Prints, Dictionary<string, string> Origins) Fingerprints(BuildState state)
    {
        ConcurrentDictionary<string, string> prints = [], origins = [], holding = [];
        Parallel.ForEach(Partitioner.Create(workspace.Assets.All.ToArray(), loadBalance: true), asset =>
        {
            if (state.Assets.TryGetValue(asset.Key, out string? known) && state.Origins.TryGetValue(asset.Key, out string? origin)
                && holding.GetOrAdd(origin, was => OriginOf(was.Split('|')[1..])) == origin)
            {
                (prints[asset.Key], origins[asset.Key]) = (known, origin);
                return;
            }
            prints[asset.Key] = "";
            workspace.Problems.Try(asset.Location, () =>
            {
                prints[asset.Key] = workspace.Content.Hash(asset.Files, asset.CacheKey, asset.Name);
                if (asset.CacheKeySources is { } files) origins[asset.Key] = OriginOf([.. files.Order(StringComparer.Ordinal)]);
            });
        });
        return (prints, new(origins));
    }

    string OriginOf(string[] files) => string.Join('|', [workspace.Content.Hash(files, Asset.CodeHash), .. files]);

    ConcurrentDictionary<string, byte[]> Compile(Asset[] assets)
    {
        var made = new ConcurrentDictionary<string, byte[]>();
        Parallel.ForEach(Partitioner.Create(assets, loadBalance: true),
            asset => workspace.Problems.Try(asset.Location, () => made[asset.Key] = asset.Compile()));
        return made;
    }

    /// <summary>The path of a film, which is a separate file; null for other assets.</summary>
    static string? FilmOf(string key) => key.Split('.') is [FilmAsset.Prefix, var name] ? name.GetVideoPath() : null;

    static void Keep(string file, byte[] content)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (content.Length > 0) File.WriteAllBytes(file, content);
        else File.Delete(file);
    }

    /// <summary>Leaves the database open for <see cref="ServiceData.Write"/>, which closes it.</summary>
    static void Store(ConcurrentDictionary<string, byte[]> made, string[] gone, long version)
    {
        AssetManager.InitDatabase(isArchive: true);
        // The store joins what arrives together into one commit.
        Parallel.ForEach(made, asset =>
        {
            if (FilmOf(asset.Key) is { } film) Keep(film, asset.Value);
            else AssetManager.UpdateResource(asset.Key, asset.Value, version);
        });
        foreach (string key in gone)
        {
            if (FilmOf(key) is { } film) File.Delete(film);
            else AssetManager.RemoveResource(key);
        }
        Directory.CreateDirectory(Archive.LoosePictures);
        foreach (string key in BuiltInAssets.LoosePictures.Select(StringExtension.Sprite))
            if (AssetManager.GetResourceUpdateTime(key) > 0)
                File.WriteAllBytes(Path.Combine(Archive.LoosePictures, key), AssetManager.LoadResource(key).Content);
    }
}
