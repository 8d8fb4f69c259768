namespace Script.AssetManagers;

// One method for each kind of asset. Screens mostly use the equivalents in StringExtension.
partial class AssetManager
{
    public static Sprite RequireSprite(string name, IAssetRoot? assetRoot) => RequireAsset<Sprite>(name.Sprite(), assetRoot);
    public static Texture RequireTexture2D(string name, IAssetRoot? assetRoot) => RequireAsset<Texture>(name.Texture2D(), assetRoot);
    public static SoundClip RequireAudioClip(string name, IAssetRoot? assetRoot) => RequireAsset<SoundClip>(name.Audio(), assetRoot);
    public static string RequireTextAsset(string name, IAssetRoot? assetRoot) => RequireAsset<string>(name.Text(), assetRoot);
    public static byte[] RequireBinaryAsset(string name, IAssetRoot? assetRoot) => RequireAsset<byte[]>(name.Binary(), assetRoot);
    public static Material RequireMaterialAsset(string name, IAssetRoot? assetRoot) => RequireAsset<Material>(name.Material(), assetRoot);
    public static Mesh RequireMesh(string name, IAssetRoot? assetRoot) => RequireAsset<Mesh>(name.Mesh(), assetRoot);

    public static AnimatorController RequireAnimatorAsset(string name, IAssetRoot? assetRoot) =>
        RequireAsset<AnimatorController>(name.Animator(), assetRoot);

    /// <summary>Returns the shared template; callers must copy it.</summary>
    public static SceneObject RequireGameObject(string name, IAssetRoot? assetRoot) => RequireAsset<SceneObject>(name.Prefab(), assetRoot);

    /// <summary>Returns a light map of the current scene, held by the scene.</summary>
    public static Texture RequireLightMapTexture(string name) => RequireAsset<Texture>((CurrentScene + name).LightMapTexture(), null);

    /// <summary>A blank name gives the built-in font.</summary>
    public static Font RequireFont(string name, IAssetRoot? assetRoot) =>
        string.IsNullOrWhiteSpace(name) ? Font.Default : RequireAsset<Font>(name.Font(), assetRoot);

    /// <summary>Returns a table. It is shared and read-only; <see cref="Kelvarin.Data.StoredCopy.Of"/> makes a writable copy.</summary>
    public static T RequireScriptCfg<T>(string name, IAssetRoot? assetRoot) where T : class => RequireAsset<T>(name.Config(), assetRoot);

    /// <summary>
    /// Creates an inactive window or popup from the template of its name. It owns the template's assets and those it loads later.
    /// </summary>
    public static T RequireAssetRoot<[FromTemplate] T>() where T : Component, IAssetRoot => (T)RequireAssetRoot(typeof(T));

    /// <inheritdoc cref="RequireAssetRoot{T}"/>
    public static Component RequireAssetRoot(Type type)
    {
        var templateAssets = new VirtualAssetRoot([]);
        try
        {
            var window = RequireTemplate(type, templateAssets).Copy(Anchor.Object).Components.First(type.IsInstanceOfType);
            foreach (string key in templateAssets.Requires!) Record(key, (IAssetRoot)window);
            _windows.Value.Add((IAssetRoot)window);
            return window;
        }
        finally
        {
            Release(templateAssets);
        }
    }

    /// <summary>The name of the template of a component class: its stored name, which is unique across all features.</summary>
    public static string TemplateNameOf(Type type) => StoredType.TryOf(type, out var stored) ? stored.Name : type.Name;

    /// <summary>The shared template of a component class; throws if the component is not on its root.</summary>
    /// <param name="name">For a class that has several templates.</param>
    internal static SceneObject RequireTemplate(Type type, IAssetRoot assetRoot, string? name = null)
    {
        var template = RequireGameObject(name ?? TemplateNameOf(type), assetRoot);
        if (template.Components.Any(type.IsInstanceOfType)) return template;
        throw new InvalidDataException($"the template \"{template.Name}\" has no {type.Name} on its root");
    }

    /// <summary>Returns the shared template itself, which then holds its assets like a window.</summary>
    public static SceneObject RequireAssetRootGameObject(string name)
    {
        var root = new VirtualAssetRoot([]);
        var template = RequireGameObject(name, root);
        if (template.Get<IAssetRoot>() is { } own) own.Requires = root.Requires;
        return template;
    }
}
