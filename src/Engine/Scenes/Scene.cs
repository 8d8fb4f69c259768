namespace Kelvarin.Engine;

/// <summary>A set of object trees that is loaded and unloaded as a whole.</summary>
public sealed class Scene(string name)
{
    internal readonly List<SceneObject> Objects = [];

    public string Name { get; } = name;

    /// <summary>The root objects, in order.</summary>
    public IReadOnlyList<SceneObject> Roots => Objects;

    /// <summary>True once the scene's objects have been destroyed.</summary>
    public bool IsUnloaded { get; internal set; }

    internal void Add(SceneObject root) => Objects.Add(root);
    internal void Remove(SceneObject root) => Objects.Remove(root);

    public override string ToString() => Name;
}

/// <summary>The scenes of a world. New objects go to the active one.</summary>
public sealed class Scenes
{
    readonly List<Scene> _all = [];
    readonly List<Scene> _leaving = [];

    internal Scenes()
    {
        Persistent = Create("lasting");
        Active = Create("first");
    }

    public Scene Active { get; private set; }

    /// <summary>The scene for objects that survive scene switches.</summary>
    public Scene Persistent { get; }

    public IReadOnlyList<Scene> All => _all;

    /// <summary>Raised when a scene becomes the active one.</summary>
    public event Action<Scene>? Activated;

    public Scene Create(string name)
    {
        var scene = new Scene(name);
        _all.Add(scene);
        return scene;
    }

    public void Activate(Scene scene)
    {
        if (scene.IsUnloaded || _leaving.Contains(scene)) throw new InvalidOperationException($"Scene {scene} is unloaded");
        Active = scene;
        Activated?.Invoke(scene);
    }

    /// <summary>Destroys a scene's objects at the start of the next frame, never inside this call, so that the caller can finish.</summary>
    public void Unload(Scene scene)
    {
        if (scene == Active) throw new InvalidOperationException($"Scene {scene} is the active one: activate another one first");
        if (scene == Persistent) throw new InvalidOperationException("The persistent scene can't be unloaded");
        if (!scene.IsUnloaded && !_leaving.Contains(scene)) _leaving.Add(scene);
    }

    /// <summary>Moves an object and its descendants to the <see cref="Persistent"/> scene.</summary>
    public void MakePersistent(SceneObject target)
    {
        target.SetParent(null);
        target.MoveToScene(Persistent);
    }

    /// <summary>Returns the first object with this name in any scene, or null.</summary>
    public SceneObject? Find(string name)
    {
        foreach (var scene in _all)
        {
            foreach (var root in scene.Objects)
                if (Find(root, name) is { } found) return found;
        }
        return null;
    }

    static SceneObject? Find(SceneObject at, string name)
    {
        if (at.Name == name) return at;
        foreach (var child in at.Children)
            if (Find(child, name) is { } found) return found;
        return null;
    }

    internal void UnloadPending()
    {
        if (_leaving.Count == 0) return;
        foreach (var scene in _leaving.ToArray())
        {
            while (scene.Objects.Count > 0) scene.Objects[^1].Destroy();
            scene.IsUnloaded = true;
            _all.Remove(scene);
        }
        _leaving.Clear();
    }
}
