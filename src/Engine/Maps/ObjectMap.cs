using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>One object of a map. Its descendants follow it directly (depth first); components are stored in the same order.</summary>
[Stored]
readonly partial record struct ObjectMapItem(string Name, string Tag, int Layer, bool IsActive, int ChildCount, int ComponentCount);

/// <summary>Serialized object trees: one for a template, several for a scene. <see cref="ObjectMapReader"/> instantiates them.</summary>
sealed partial class ObjectMap
{
    /// <summary>The limit for objects, and for components, in one map.</summary>
    public const int MaxItems = short.MaxValue;

    public const int MaxDepth = 200;

    [Stored] public ObjectMapItem[] Objects = [];
    [Stored] public SceneData? Scene;

    /// <summary>Keys of all assets that the components refer to, so that they can be loaded first.</summary>
    [Stored] public string[] Assets = [];
}

public static class ObjectMapWriter
{
    /// <summary>Serializes the trees, without their transient objects.</summary>
    /// <param name="assetKey">Returns the asset key for a reference outside the trees: an asset or another template.</param>
    /// <param name="scene">Null for a template.</param>
    public static byte[] Write(IReadOnlyList<SceneObject> roots, Func<IStoredReference, string> assetKey, SceneData? scene = null)
    {
        var objects = new List<SceneObject>();
        foreach (var root in roots) Collect(root, objects, 1);
        var components = objects.SelectMany(o => o.Components).ToArray();
        if (Math.Max(objects.Count, components.Length) > ObjectMap.MaxItems)
            throw new StoredException($"{roots[0].Name} has {objects.Count} objects with {components.Length} components; "
                + $"a map holds at most {ObjectMap.MaxItems} objects and as many components");

        var ids = new Dictionary<IStoredReference, int>(ReferenceEqualityComparer.Instance);
        foreach (var sceneObject in objects) ids.Add(sceneObject, ids.Count);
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
