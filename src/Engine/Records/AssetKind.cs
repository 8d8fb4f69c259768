using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Turns the archive's bytes of an asset into the live object; <paramref name="resolve"/> loads the assets that it names.
/// </summary>
public delegate object AssetReader(string key, byte[] content, StoredResolver resolve);

/// <summary>
/// A kind of asset that stored members can name. The game's cache, the content compiler and the preview all read <see cref="All"/>, so a
/// new kind needs only an entry there and a class in the compiler that finds its sources.
/// </summary>
/// <param name="Prefix">What its keys begin with.</param>
/// <param name="Word">What messages call it.</param>
/// <param name="Folder">Where its sources are, below "content".</param>
public sealed record AssetKind(string Prefix, Type Type, string Word, string Folder, AssetReader Read)
{
    /// <summary>It names other assets or uses the world, so it is read on the main thread.</summary>
    public bool NeedsMainThread { get; init; }

    public static IReadOnlyList<AssetKind> All { get; } =
    [
        new("spr", typeof(Sprite), "picture", "art", ReadSprite) { NeedsMainThread = true },
        new("tex2", typeof(Texture), "texture", "art", ReadTexture),
        new("lmt", typeof(Texture), "light map", "art", ReadTexture),
        new("mat", typeof(Material), "material", "materials", ReadMaterial) { NeedsMainThread = true },
        new("msh", typeof(Mesh), "mesh", "models", static (key, content, _) => Serializer.Read<MeshData>(content).ToMesh(key)),
        new("aud", typeof(SoundClip), "sound", "sound", static (key, content, _) => SoundClip.FromOgg(key, content)),
        new("fnt", typeof(Font), "font", "fonts", static (key, content, _) => Serializer.Read<FontData>(content).ToFont(key)),
        new("aor", typeof(AnimatorController), "animator", "animators", ReadStored<AnimatorController>) { NeedsMainThread = true },
        new("bhv", typeof(BehaviourSource), "behaviour tree", "behaviours", ReadStored<BehaviourSource>) { NeedsMainThread = true },
        new("ppp", typeof(PostProcessProfile), "post-processing profile", "profiles", ReadStored<PostProcessProfile>)
            { NeedsMainThread = true },
    ];

    /// <summary>The kind of a key such as "spr.star"; null for templates, tables and plain files.</summary>
    public static AssetKind? OfKey(string key)
    {
        var prefix = key.AsSpan(0, Math.Max(0, key.IndexOf('.')));
        foreach (var kind in All)
            if (prefix.SequenceEqual(kind.Prefix)) return kind;
        return null;
    }

    /// <summary>The kind that a member of this type names, or null.</summary>
    public static AssetKind? OfType(Type type) => All.FirstOrDefault(kind => kind.Type.IsAssignableFrom(type));

    /// <summary>The reader for a graph of stored objects.</summary>
    static T ReadStored<T>(string key, byte[] content, StoredResolver resolve) where T : IStoredReference =>
        StoredObjects.Read<T>(content, resolve);

    static Texture ReadTexture(string key, byte[] content, StoredResolver resolve) => Serializer.Read<Texture2Data>(content).ToTexture(key);

    static Material ReadMaterial(string key, byte[] content, StoredResolver resolve) =>
        Serializer.Read<MaterialData>(content, resolve).ToMaterial(key);

    static Sprite ReadSprite(string key, byte[] content, StoredResolver resolve)
    {
        var data = Serializer.Read<SpriteData>(content);
        return data.ToSprite(data.ToTexture(key), World.Current.Part<Pictures>());
    }
}
