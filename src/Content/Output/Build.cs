using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using System.Text;
using Kelvarin.Data;
using Script.AssetManagers;

namespace Kelvarin.Content;

/// <summary>
/// Compiles what has changed since the last time and packs the archive that ships with the game. After a mistake in the content nothing
/// is written, so the last good archive stays; where there is none yet, one is made of what is right.
/// </summary>
sealed class Build(Workspace workspace, string workFolder, string outFolder)
{
    string StateFile => Path.Combine(workFolder, "state.json");

    /// <summary>False when something is wrong; the workspace's problems say what.</summary>
    public bool Run()
    {
        var clock = Stopwatch.StartNew();
        Directory.CreateDirectory(workFolder);
        DataFolder.Root = workFolder;
        var state = BuildState.Load(StateFile);
        var prints = workspace.Assets.All.AsParallel().ToDictionary(asset => asset.Key, Fingerprint);
        var changed = workspace.Assets.All.Where(asset => state.Assets.GetValueOrDefault(asset.Key) != prints[asset.Key]).ToArray();
        string[] gone = [.. state.Assets.Keys.Where(key => !prints.ContainsKey(key))];

        var made = Compile(changed);
        if (changed.Length > 0 || gone.Length > 0) TableRules.Check(workspace);
        var archive = new Archive(workspace.Content, outFolder);
        bool isGood = workspace.Problems.IsEmpty, isThere = archive.IsThere(state.Version);
        if (isThere && (!isGood || changed.Length == 0 && gone.Length == 0)) return isGood;

        state.Version = Math.Max(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), state.Version + 1);
        Store(made, gone, state.Version);
        archive.Write(state.Version);
        state.Assets.Clear();
        if (isGood)
            foreach (var (key, print) in prints) state.Assets.Add(key, print);
        state.Save(StateFile);
        Console.WriteLine($"Content: {changed.Length} of {prints.Count} assets compiled in {clock.Elapsed.TotalSeconds:0.0} s");
        return isGood;
    }

    string Fingerprint(Asset asset)
    {
        try
        {
            var parts = asset.Files.Where(workspace.Content.Has).Select(workspace.Content.Fingerprint).Append(asset.Stamp).Append(asset.Name);
            return Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(string.Join('\n', parts))));
        }
        catch (ContentException e)
        {
            workspace.Problems.Add(e.Problem.Place, e.Problem.Message);
            return "";
        }
    }

    ConcurrentDictionary<string, byte[]> Compile(Asset[] assets)
    {
        var made = new ConcurrentDictionary<string, byte[]>();
        Parallel.ForEach(Partitioner.Create(assets, loadBalance: true), asset =>
        {
            try
            {
                made[asset.Key] = asset.Compile();
            }
            catch (ContentException e)
            {
                workspace.Problems.Add(e.Problem.Place, e.Problem.Message);
            }
            catch (StoredException e)
            {
                workspace.Problems.Add(asset.Place, e.Message);
            }
        });
        return made;
    }

    static void Store(ConcurrentDictionary<string, byte[]> made, string[] gone, long version)
    {
        AssetManager.InitDatabase();
        // The store joins what arrives together into one commit.
        Parallel.ForEach(made, asset => AssetManager.UpdateResource(asset.Key, asset.Value, version));
        foreach (string key in gone) AssetManager.RemoveResource(key);
        AssetManager.DataBase!.CloseAsArchive();
        AssetManager.CloseDatabase();
    }
}
