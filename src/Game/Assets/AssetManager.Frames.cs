namespace Script.AssetManagers;

// Asynchronous loading: background threads read the data, and the main thread builds objects within the frame's time budget.
partial class AssetManager
{
    /// <summary>Like <see cref="RequireAsset"/>, but doesn't block a frame. Concurrent requests for one asset share one load.</summary>
    public static async Task<T> RequireAssetCoroutine<T>(string key, IAssetRoot? assetRoot) where T : class
    {
        try
        {
            return ValueOf<T>(await Fetch(key, assetRoot, null));
        }
        catch (Exception e)
        {
            OnLoadFailed(key, e);
            throw;
        }
    }

    public static Task<SceneObject> RequireGameObjectCoroutine(string name, IAssetRoot? assetRoot) =>
        RequireAssetCoroutine<SceneObject>(name.Prefab(), assetRoot);

    /// <summary>Loads all assets that a map refers to, templates last.</summary>
    /// <param name="onProgress">Receives the progress from 0 to 1; returning false cancels.</param>
    internal static async Task Prepare(IReadOnlyList<string> keys, IAssetRoot assetRoot,
        AssetLoad? wantedBy, Func<float, bool>? onProgress = null)
    {
        string[] templates = [.. keys.Where(IsTemplate)];
        Task[] others = [.. keys.Where(key => !IsTemplate(key) && key != BuiltInFont).Select(key => Fetch(key, assetRoot, null))];
        int done = 0;
        bool isWanted = true;
        foreach (var other in others)
        {
            // Wait for all of them even if one fails: they share an owner.
            await Task.WhenAny(other);
            Count();
        }
        await Task.WhenAll(others);
        foreach (string key in templates)
        {
            if (!isWanted) return;
            await Fetch(key, assetRoot, wantedBy);
            Count();
        }
        // Task continuations run before the frame's time budget starts.
        await AwaiterHelper.Yield;

        void Count() => isWanted = onProgress?.Invoke((float)++done / (templates.Length + others.Length)) ?? true;
    }

    static bool IsTemplate(string key) => key.StartsWith("pfb.", StringComparison.Ordinal);

    static async Task<AssetRef> Fetch(string key, IAssetRoot? assetRoot, AssetLoad? wantedBy)
    {
        while (true)
        {
            if (Loaded(key) is { } asset)
            {
                Record(key, assetRoot);
                return asset;
            }
            if (AssetLoad.Find(key) is not { } running)
            {
                running = AssetLoad.Begin(key, wantedBy);
                running.Task = Build(running, key, assetRoot);
            }
            await (wantedBy?.WaitFor(running) ?? running.Task!);
        }
    }

    static async Task Build(AssetLoad load, string key, IAssetRoot? assetRoot)
    {
        AssetRef? asset = null;
        try
        {
            asset = Make(key);
            await Task.Run(() =>
            {
                using var item = LoadResource(key);
                asset.Read(item.Content);
            });
            await AwaiterHelper.Yield;
            await AwaiterHelper.YieldCheck;
            await asset.OnLoadCoroutine(load);
            // A synchronous request may have loaded it meanwhile.
            if (Loaded(key) is null) Keep(key, asset);
            else asset.OnUnLoad();
            Record(key, assetRoot);
        }
        catch
        {
            asset?.OnUnLoad();
            throw;
        }
        finally
        {
            load.End();
        }
    }
}
