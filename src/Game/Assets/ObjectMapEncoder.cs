namespace Script.AssetManagers;

/// <summary>Instantiates templates and scenes from their object maps and loads the assets they refer to.</summary>
public static class ObjectMapEncoder
{
    /// <summary>The progress of the current scene load, from 0 to 1.</summary>
    public static float LoadProcess { get => _loadProcess.Value; private set => _loadProcess.Value = value; }
    static readonly WorldLocal<float> _loadProcess = new();

    internal static SceneObject DeserializeObject(IAssetRoot assetRoot, ReadOnlyMemory<byte> data) =>
        ObjectMapReader.Read(data, AssetManager.Anchor.Object, (key, _) => AssetManager.Find(key, assetRoot));

    internal static async Task<SceneObject> DeserializeObjectAsync(IAssetRoot assetRoot, ReadOnlyMemory<byte> data, AssetLoad load)
    {
        using var reader = new ObjectMapReader(data, AssetManager.Anchor.Object, (key, _) => AssetManager.Find(key, assetRoot));
        await AssetManager.Prepare(reader.Assets, assetRoot, load);
        for (bool more = true; more;)
        {
            using (load.Step()) more = reader.Next();
            await AwaiterHelper.YieldCheck;
        }
        return reader.Template();
    }

    /// <summary>Opens a scene's map without building anything; throws if the data isn't one.</summary>
    internal static ObjectMapReader OpenScene(ReadOnlyMemory<byte> data) =>
        new(data, null, (key, _) => AssetManager.Find(key, AssetManager.Anchor));

    /// <summary>
    /// Builds a map's objects in the active scene and wakes them together once the old scene is unloaded. Returns false if it was
    /// cancelled.
    /// </summary>
    internal static async Task<bool> DeserializeScene(ObjectMapReader map, Scene old, Func<bool> isOver)
    {
        LoadProcess = 0;
        var root = new SceneObject("root", active: false);
        map.Parent = root;
        // Reading the assets takes longer than building the objects.
        float share = map.Assets.Count > 0 ? 0.7f : 0;
        // Assets that arrive for a cancelled scene must not stay with the next one.
        var assets = new VirtualAssetRoot(AssetManager.Anchor.Requires);
        try
        {
            await AssetManager.Prepare(map.Assets, assets, null, done =>
            {
                if (isOver()) return false;
                LoadProcess = share * done;
                return true;
            });
            while (!isOver() && map.Next())
            {
                LoadProcess = share + (1 - share) * map.Progress;
                await AwaiterHelper.YieldCheck;
            }
            while (!isOver() && !old.IsUnloaded) await AwaiterHelper.Yield;
        }
        finally
        {
            if (isOver()) AssetManager.Release(assets);
        }
        if (isOver()) return false;
        ApplyLight(map);
        LoadProcess = 1;
        root.IsActive = true;
        return true;
    }

    static void ApplyLight(ObjectMapReader map)
    {
        var light = map.Scene ?? new SceneData();
        var textures = light.LightMaps.Select(name => name.LoadLightMapTexture()).ToArray();
        World.Current.Part<Cameras>().UseLightOf(light, textures);
        foreach (var (number, (index, scaleOffset)) in light.LightMapRecords)
            if ((uint)index < (uint)textures.Length && (uint)number < (uint)map.Components.Count
                && map.Components[number] is Renderer renderer)
                renderer.SetLightMap(textures[index], scaleOffset);
    }
}
