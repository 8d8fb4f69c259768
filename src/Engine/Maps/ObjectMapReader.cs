using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Resolves an asset key in a map to a sprite, a sound, another template's root object and so on. Returning null leaves the reference
/// empty.
/// </summary>
/// <param name="wanted">The type of the referring member; for a template it may be a component on the root.</param>
public delegate object? AssetFinder(string assetKey, Type wanted);

/// <summary>
/// Instantiates a map step by step, so that the caller can spread the work over frames. It first creates all objects and components, then
/// fills one component per step. Nothing wakes before the last step.
/// </summary>
public sealed class ObjectMapReader : IDisposable
{
    readonly StoredObjects _stored;
    readonly ObjectMap _map;
    readonly AssetFinder _find;
    readonly List<SceneObject> _roots = [], _objects = [];
    readonly List<Component> _components = [];
    readonly Stack<(SceneObject Parent, int Missing)> _open = [];
    int _filled;

    /// <param name="parent">Null puts the objects at the root of the active scene. Under an inactive parent nothing wakes yet.</param>
    public ObjectMapReader(ReadOnlyMemory<byte> data, SceneObject? parent, AssetFinder find)
    {
        (Parent, _find) = (parent, find);
        _stored = new StoredObjects(data, Resolve);
        _map = _stored.Head as ObjectMap ?? throw new StoredException("the data is not an object map");
        if (_map is not { Objects: { Length: <= ObjectMap.MaxItems } objects, Assets: not null }
            || objects.Sum(o => (long)(uint)o.ComponentCount) != _stored.Count)
            throw new StoredException("damaged map: its object and component counts don't match");
    }

    /// <summary>The parent of the new objects; can be changed before the first step.</summary>
    public SceneObject? Parent { get; set; }

    /// <summary>The root objects created so far.</summary>
    public IReadOnlyList<SceneObject> Roots => _roots;

    /// <summary>Keys of all assets that the map refers to.</summary>
    public IReadOnlyList<string> Assets => _map.Assets;

    /// <summary>The components created so far, by their index in the map.</summary>
    public IReadOnlyList<Component> Components => _components;

    /// <summary>The scene settings; null for a template.</summary>
    public SceneData? Scene => _map.Scene;

    public bool IsDone { get; private set; }

    /// <summary>From 0 to 1.</summary>
    public float Progress => IsDone ? 1 : (float)(_objects.Count + _filled) / (_map.Objects.Length + _stored.Count + 1);

    /// <summary>Instantiates a whole template synchronously.</summary>
    public static SceneObject Read(ReadOnlyMemory<byte> data, SceneObject? parent, AssetFinder find)
    {
        using var reader = new ObjectMapReader(data, parent, find);
        while (reader.Next()) { }
        return reader.Template();
    }

    /// <summary>Returns the root object of a completely read template.</summary>
    public SceneObject Template()
    {
        if (_roots is [var root]) return root;
        string message = $"a template has one root, this map has {_roots.Count}";
        Clear();
        throw new StoredException(message);
    }

    /// <summary>Performs one step; returns false when done. If it throws, everything created so far is destroyed.</summary>
    public bool Next()
    {
        if (IsDone) return false;
        try
        {
            if (_objects.Count < _map.Objects.Length) Build(_map.Objects[_objects.Count]);
            else if (_filled < _components.Count) Fill(_components[_filled]);
            else Finish();
        }
        catch
        {
            Dispose();
            throw;
        }
        return !IsDone;
    }

    /// <summary>Destroys the created objects unless reading has finished.</summary>
    public void Dispose()
    {
        if (IsDone) return;
        IsDone = true;
        Clear();
    }

    void Clear()
    {
        foreach (var root in _roots) root.Destroy();
        _roots.Clear();
    }

    void Build(in ObjectMapItem from)
    {
        while (_open.TryPeek(out var full) && full.Missing == 0) _open.Pop();
        SceneObject made;
        if (_open.TryPop(out var open))
        {
            made = new SceneObject(from.Name, open.Parent, from.IsActive);
            _open.Push(open with { Missing = open.Missing - 1 });
        }
        else _roots.Add(made = new SceneObject(from.Name, Parent, active: false));
        (made.Tag, made.Layer) = (from.Tag, from.Layer);
        _objects.Add(made);
        _open.Push((made, from.ChildCount));
        if (_open.Count > ObjectMap.MaxDepth) throw new StoredException("damaged map: too many levels");
        for (int i = 0; i < from.ComponentCount; i++) _components.Add(Add(made, _stored.TypeOf(_components.Count), isFirst: i == 0));
    }

    static Component Add(SceneObject sceneObject, StoredType type, bool isFirst)
    {
        if (isFirst && type.Type == typeof(Transform)) return sceneObject.Transform;
        if (!typeof(Component).IsAssignableFrom(type.Type) || typeof(Transform).IsAssignableFrom(type.Type) != isFirst)
            throw new StoredException($"damaged map: a {type} is not allowed on {sceneObject.Path} at this position");
        return sceneObject.Add((Component)type.Create());
    }

    void Fill(Component component)
    {
        try
        {
            _stored.FillNext(component);
        }
        catch (StoredException e)
        {
            throw new StoredException($"{component}: {e.Message}", e);
        }
        _filled++;
    }

    /// <summary>Activates the roots, which wakes everything if the parent is active.</summary>
    void Finish()
    {
        if (_open.Any(open => open.Missing > 0)) throw new StoredException("damaged map: objects are missing");
        IsDone = true;
        for (int i = 0, at = 0; i < _roots.Count; i++)
        {
            while (_objects[at] != _roots[i]) at++;
            _roots[i].IsActive = _map.Objects[at].IsActive;
        }
    }

    object? Resolve(StoredLink link, Type wanted)
    {
        if (link.Name is null)
            return link.Id < _objects.Count ? _objects[link.Id]
                : link.Id - _objects.Count < _components.Count ? _components[link.Id - _objects.Count]
                : throw new StoredException("damaged map: a reference to an object that isn't there");
        object? found = _find(link.Name, wanted);
        if (found is not SceneObject template || wanted.IsInstanceOfType(template)) return found;
        foreach (var component in template.Components)
            if (wanted.IsInstanceOfType(component)) return component;
        return found;
    }
}
