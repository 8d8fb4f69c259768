using System.Text;

namespace Script.AssetManagers;

/// <summary>One loaded asset. Its dependencies stay loaded as long as it does.</summary>
abstract class AssetRef
{
    protected readonly VirtualAssetRoot Dependencies = new();

    /// <summary>The number of roots that hold it.</summary>
    public int Counter { get; set; }

    /// <summary>Null before loading and after unloading.</summary>
    public object? Value { get; protected set; }

    /// <summary>The asset's key, which is also the name of the object created from it.</summary>
    public string AssetName { get; set; } = "";

    /// <summary>True if the shared object was destroyed from outside.</summary>
    public virtual bool IsDestroyed => false;

    /// <summary>The part of loading that can run on any thread.</summary>
    protected abstract void PreLoad(byte[] content);

    /// <summary>Creates the value on the main thread, from the result of <see cref="PreLoad"/>.</summary>
    protected virtual void OnLoad() { }

    public void Read(byte[] content) => Try(() => PreLoad(content));

    public void Load() => Try(OnLoad);

    /// <summary>Runs a loading step. Corrupt data can cause any exception, including null references.</summary>
    void Try(Action step)
    {
        try
        {
            step();
        }
        catch (Exception e) when (e is NullReferenceException or ArgumentException or OverflowException)
        {
            throw new InvalidDataException($"the asset \"{AssetName}\" is damaged", e);
        }
    }

    /// <summary>Creates the value over several frames.</summary>
    public virtual Task OnLoadCoroutine(AssetLoad load)
    {
        using (load.Step()) Load();
        return Task.CompletedTask;
    }

    public virtual void OnUnLoad()
    {
        (Value as IDisposable)?.Dispose();
        Value = null;
        AssetManager.Release(Dependencies);
    }

    protected object? Resolve(StoredLink link, Type wanted) =>
        AssetManager.Find(link.Name ?? throw new StoredException($"{AssetName} points into nothing"), Dependencies);
}

sealed class SpriteRef : AssetRef
{
    SpriteData? _data;
    Texture? _picture;

    protected override void PreLoad(byte[] content)
    {
        _data = DatabaseHelper.Deserialize<SpriteData>(content);
        _picture = _data.ToTexture(AssetName);
    }

    protected override void OnLoad()
    {
        Value = _data!.ToSprite(_picture!, World.Current.Part<Pictures>());
        (_data, _picture) = (null, null);
    }
}

/// <summary>An asset that can be loaded entirely on any thread.</summary>
sealed class PlainRef(Func<string, byte[], object> read) : AssetRef
{
    protected override void PreLoad(byte[] content) => Value = read(AssetName, content);

    public static PlainRef Text() => new((_, content) => Encoding.UTF8.GetString(content));
    public static PlainRef Binary() => new((_, content) => content);
    public static PlainRef Config() => new((_, content) => DatabaseHelper.Deserialize<object>(content));
}

/// <summary>An asset of one of the engine's kinds.</summary>
sealed class KindRef(AssetKind kind) : AssetRef
{
    byte[] _content = [];

    protected override void PreLoad(byte[] content)
    {
        if (kind.NeedsMainThread) _content = content;
        else Value = kind.Read(AssetName, content, Resolve);
    }

    protected override void OnLoad()
    {
        Value ??= kind.Read(AssetName, _content, Resolve);
        _content = [];
    }
}

/// <summary>A template. It is a child of the inactive anchor, so it never wakes; callers copy it.</summary>
sealed class GameObjectRef : AssetRef
{
    byte[] _content = [];

    public override bool IsDestroyed => Value is SceneObject { IsDestroyed: true };

    protected override void PreLoad(byte[] content) => _content = content;

    protected override void OnLoad() => Take(ObjectMapEncoder.DeserializeObject(Dependencies, _content));

    public override async Task OnLoadCoroutine(AssetLoad load) =>
        Take(await ObjectMapEncoder.DeserializeObjectAsync(Dependencies, _content, load));

    void Take(SceneObject template)
    {
        template.Name = AssetName;
        Value = template;
        _content = [];
    }

    public override void OnUnLoad()
    {
        (Value as SceneObject)?.Destroy();
        base.OnUnLoad();
    }
}
