namespace Script.AssetManagers;

// The asset cache. Each asset is loaded once and stays while any root holds it. Main thread only.
partial class AssetManager
{
    static readonly WorldLocal<Dictionary<string, AssetRef>> _cache = new(() => []);
    static readonly WorldLocal<VirtualAssetRoot> _persistent = new(() => new());
    static readonly WorldLocal<AssetRootWidget?> _anchor = new();

    /// <summary>The key of the built-in font, whose name is empty.</summary>
    const string BuiltInFont = "fnt.";

    /// <summary>
    /// The kinds that only the game knows, or that it loads in its own way. All others are in <see cref="AssetKind.All"/>.
    /// </summary>
    static readonly IReadOnlyDictionary<string, Func<AssetRef>> Kinds = new Dictionary<string, Func<AssetRef>>
    {
        ["spr"] = () => new SpriteRef(),
        ["pfb"] = () => new GameObjectRef(),
        ["txt"] = PlainRef.Text,
        ["bin"] = PlainRef.Binary,
        ["cfg"] = PlainRef.Config,
    };

    /// <summary>
    /// The scene's asset root. Its object survives scene switches and is never active; templates and new windows are its children.
    /// </summary>
    public static AssetRootWidget Anchor =>
        _anchor.Value.Live() ?? throw new InvalidOperationException("the asset manager has not been started");

    public static void Initialize()
    {
        var anchor = new SceneObject("AssetAnchor", active: false);
        anchor.World.Scenes.MakePersistent(anchor);
        _anchor.Value = anchor.Add<AssetRootWidget>();
        _cache.Value.Clear();
        _windows.Value.Clear();
        SceneSwitch.Reset();
        AssetLoad.Reset();
        (_anchor.Value.Requires, _persistent.Value.Requires, _leaving.Value.Requires) = ([], [], []);
    }

    /// <summary>Unloads everything and closes the database. Windows destroyed later have nothing left to release.</summary>
    public static void Close()
    {
        if (_anchor.Value is not null)
        {
            Clear();
            Release(_leaving.Value);
            Release(_persistent.Value);
            _anchor.Value = null;
        }
        CloseDatabase();
    }

    /// <summary>Releases the scene's assets.</summary>
    public static void Clear() => Release(Anchor);

    /// <summary>
    /// Returns the asset, loading it if necessary, and adds it to the root (null means the scene). A failure is logged with the key and
    /// rethrown.
    /// </summary>
    public static T RequireAsset<T>(string key, IAssetRoot? assetRoot) where T : class
    {
        try
        {
            var asset = Loaded(key) ?? Load(key);
            Record(key, assetRoot);
            return ValueOf<T>(asset);
        }
        catch (Exception e)
        {
            OnLoadFailed(key, e);
            throw;
        }
    }

    static void OnLoadFailed(string key, Exception e)
    {
        Log.Error($"资源:{key}加载异常:{e}");
        // A name without an asset may come from an old save, which unpacking doesn't mend.
        if (e is not KeyNotFoundException) BuiltInAssets.RepairAfter(e);
    }

    static T ValueOf<T>(AssetRef asset) where T : class =>
        asset.Value as T
        ?? throw new InvalidCastException($"\"{asset.AssetName}\" is a {asset.Value?.GetType().Name}, no {typeof(T).Name}");

    /// <summary>Resolves an asset reference in stored data.</summary>
    internal static object Find(string key, IAssetRoot assetRoot) =>
        key == BuiltInFont ? Font.Default : RequireAsset<object>(key, assetRoot);

    static AssetRef? Loaded(string key) => _cache.Value.TryGetValue(key, out var asset) && !asset.IsDestroyed ? asset : null;

    static AssetRef Load(string key)
    {
        var asset = Make(key);
        var load = AssetLoad.Begin(key, AssetLoad.Current);
        try
        {
            using var turn = load.Step();
            using var item = LoadResource(key);
            asset.Read(item.Content);
            asset.Load();
            return Keep(key, asset);
        }
        catch
        {
            asset.OnUnLoad();
            throw;
        }
        finally
        {
            load.End();
        }
    }

    static AssetRef Make(string key)
    {
        string kind = key[..Math.Max(0, key.IndexOf('.'))];
        var asset = Kinds.TryGetValue(kind, out var make) ? make()
            : new KindRef(AssetKind.OfKey(key) ?? throw new KeyNotFoundException($"there is no kind of asset \"{kind}\""));
        asset.AssetName = key;
        return asset;
    }

    /// <summary>
    /// Adds an asset to the cache. If it replaces one whose object was destroyed, it takes over that one's reference count.
    /// </summary>
    static AssetRef Keep(string key, AssetRef asset)
    {
        if (_cache.Value.Remove(key, out var gone))
        {
            asset.Counter = gone.Counter;
            gone.OnUnLoad();
        }
        return _cache.Value[key] = asset;
    }

    /// <summary>
    /// Records that a root holds a loaded asset; a null or destroyed root means the scene. Fonts always stay until the game ends.
    /// </summary>
    public static void Record(string key, IAssetRoot? assetRoot)
    {
        if (key.StartsWith(BuiltInFont, StringComparison.Ordinal)) assetRoot = _persistent.Value;
        else if (assetRoot is null or Destroyable { IsDestroyed: true }) assetRoot = Anchor;
        if ((assetRoot.Requires ??= []).Add(key)) _cache.Value[key].Counter++;
    }

    /// <summary>Releases everything that a root holds, and unloads the assets that no other root holds.</summary>
    public static void Release(IAssetRoot assetRoot)
    {
        if (_anchor.Value is null || assetRoot.Requires is not { Count: > 0 } requires) return;
        string[] keys = [.. requires];
        requires.Clear();
        foreach (string key in keys)
        {
            try
            {
                if (!_cache.Value.TryGetValue(key, out var asset)) throw new KeyNotFoundException("it isn't loaded");
                if (--asset.Counter > 0) continue;
                _cache.Value.Remove(key);
                asset.OnUnLoad();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Giving back \"{key}\"");
            }
        }
    }

    /// <summary>How many roots hold an asset; 0 for one that isn't loaded.</summary>
    public static int ReferenceCount(string key) => _cache.Value.TryGetValue(key, out var asset) ? asset.Counter : 0;

    /// <summary>
    /// Returns the asset root of the nearest asset node at or above this object, and caches it on the objects in between.
    /// </summary>
    public static IAssetRoot GetRootWindow(Transform transform)
    {
        if (transform.Object.Parent is not { } parent) return Anchor;
        return (parent.Get<IAssetNode>() ?? parent.Add<AssetNodeWidget>()).AssetRoot;
    }
}
