namespace Script.AssetManagers;

// Loading over several frames: other threads read, and what must be built here is built while the frame has time left.
partial class AssetManager
{
    /// <summary>
    /// As <see cref="RequireAsset"/> without holding up a frame. Whoever asks for an asset that is on its way waits for the same one.
    /// </summary>
    public static async Task<T> RequireAssetCoroutine<T>(string key, IAssetRoot? assetRoot) where T : class
    {
        try
        {
            return ValueOf<T>(await Fetch(key, assetRoot, null));
        }
        catch (Exception e)
        {
            Log.Error($"资源:{key}加载异常:{e}");
            throw;
        }
    }

    public static Task<SceneObject> RequireGameObjectCoroutine(string name, IAssetRoot? assetRoot) =>
        RequireAssetCoroutine<SceneObject>(name.Prefab(), assetRoot);

    /// <summary>Loads everything that a map names, templates after the rest.</summary>
    /// <param name="goesOn">Is told how much is done, from 0 to 1, and ends it by a no.</param>
    internal static async Task Prepare(IReadOnlyList<string> keys, IAssetRoot assetRoot,
        AssetLoad? wantedBy, Func<float, bool>? goesOn = null)
    {
        string[] templates = [.. keys.Where(IsTemplate)];
        Task[] others = [.. keys.Where(key => !IsTemplate(key) && key != BuiltInFont).Select(key => Fetch(key, assetRoot, null))];
        int done = 0;
        bool isWanted = true;
        foreach (var other in others)
        {
            // All of them must come to their end, also where one fails: they have the same owner.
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
        // Tasks come back before the frame's time is counted.
        await AwaiterHelper.Yield;

        void Count() => isWanted = goesOn?.Invoke((float)++done / (templates.Length + others.Length)) ?? true;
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
            // Somebody who couldn't wait may have loaded it meanwhile.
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
