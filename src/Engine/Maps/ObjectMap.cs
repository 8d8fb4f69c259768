using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>An object as it stands in a map. The objects below it follow at once, its components stand in the same order.</summary>
[Stored]
readonly partial record struct ObjectMapItem(string Name, string Tag, int Layer, bool IsActive, int ChildCount, int ComponentCount);

/// <summary>
/// Trees of objects as bytes: a template has one, a scene several. They can be read again with <see cref="ObjectMapReader"/>.
/// </summary>
sealed partial class ObjectMap
{
    /// <summary>More objects or components than this belong in several maps.</summary>
    public const int MaxItems = short.MaxValue;

    public const int MaxDepth = 200;

    [Stored] public ObjectMapItem[] Objects = [];
    [Stored] public SceneData? Scene;

    /// <summary>Keys of all that the components name outside the map, so that it can be read before they are built.</summary>
    [Stored] public string[] Assets = [];
}

public static class ObjectMapWriter
{
    /// <summary>Transient objects are left out.</summary>
    /// <param name="assetKey">The name under which something outside the trees is found again: an asset, or another template.</param>
    /// <param name="scene">Only for a scene.</param>
    public static byte[] Write(IReadOnlyList<SceneObject> roots, Func<IStoredReference, string> assetKey, SceneData? scene = null)
    {
        var objects = new List<SceneObject>();
        foreach (var root in roots) Collect(root, objects, 1);
        var components = objects.SelectMany(o => o.Components).ToArray();
        if (Math.Max(objects.Count, components.Length) > ObjectMap.MaxItems)
            throw new StoredException($"{roots[0].Name} has {objects.Count} objects with {components.Length} components; "
                + $"a map holds up to {ObjectMap.MaxItems} of each");

        var ids = new Dictionary<IStoredReference, int>(ReferenceEqualityComparer.Instance);
        foreach (var thing in objects) ids.Add(thing, ids.Count);
        foreach (var component in components) ids.Add(component, ids.Count);

        var map = new ObjectMap
        {
            Objects = [.. objects.Select(o =>
                new ObjectMapItem(o.Name, o.Tag, o.Layer, o.IsActive, o.Children.Count(c => !c.IsTransient), o.Components.Count))],
            Scene = scene,
        };
        var assets = new SortedSet<string>(StringComparer.Ordinal);
        StoredObjects.Write(null, components, Link);
        map.Assets = [.. assets];
        return StoredObjects.Write(map, components, Link);

        StoredLink Link(IStoredReference target)
        {
            if (ids.TryGetValue(target, out int id)) return new StoredLink(id);
            string key = assetKey(target);
            assets.Add(key);
            return new StoredLink(key);
        }
    }

    static void Collect(SceneObject from, List<SceneObject> all, int level)
    {
        if (level > ObjectMap.MaxDepth) throw new StoredException($"{from.Path} lies more than {ObjectMap.MaxDepth} levels deep");
        all.Add(from);
        foreach (var child in from.Children)
            if (!child.IsTransient) Collect(child, all, level + 1);
    }
}
