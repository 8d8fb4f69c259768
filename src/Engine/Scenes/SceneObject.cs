using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>A named node of a scene's tree that holds components. Use it only on the thread of its <see cref="World"/>.</summary>
public sealed partial class SceneObject : Destroyable
{
    List<SceneObject> _children = [];
    readonly List<Component> _components = [];
    bool _isActive = true;

    /// <summary>Creates an object under a parent, or at the root of the active scene.</summary>
    public SceneObject(string name, SceneObject? parent = null, bool active = true) : this(World.Current, name, parent, active) { }

    internal SceneObject(World world, string name, SceneObject? parent, bool active)
    {
        (World, Name, _isActive) = (world, name, active);
        Transform = new Transform();
        Transform.Attach(this);
        _components.Add(Transform);
        if (parent is not null)
        {
            Parent = parent;
            Scene = parent.Scene;
            parent._children.Add(this);
            parent.Transform.OnChildrenChanged();
        }
        else
        {
            Scene = world.Scenes.Active;
            Scene.Add(this);
        }
        ActivateIfDue();
    }

    public World World { get; }
    public string Name { get; set; }
    public string Tag { get; set; } = "";

    /// <summary>From 0 to 31; see <see cref="Layers"/> for the names.</summary>
    public int Layer { get; set; }

    public Scene Scene { get; private set; }
    public SceneObject? Parent { get; private set; }
    public Transform Transform { get; private set; }

    /// <summary>The transform as a <see cref="RectTransform"/>, which all UI objects have; otherwise null.</summary>
    public RectTransform? Rect => Transform as RectTransform;

    public IReadOnlyList<SceneObject> Children => _children;
    public IReadOnlyList<Component> Components => _components;

    // Live views for per-frame loops, which must not allocate.
    internal ReadOnlySpan<SceneObject> ChildSpan => CollectionsMarshal.AsSpan(_children);
    internal ReadOnlySpan<Component> ComponentSpan => CollectionsMarshal.AsSpan(_components);

    /// <summary>The object's own active flag. It can be true under an inactive parent.</summary>
    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value || IsDestroyed) return;
            _isActive = value;
            if (value) ActivateIfDue();
            else Deactivate();
            Parent?.Transform.OnChildrenChanged();
        }
    }

    public bool IsActiveInTree
    {
        get
        {
            for (var at = this; at is not null; at = at.Parent)
                if (!at._isActive || at.IsDestroyed) return false;
            return true;
        }
    }

    /// <summary>The names from the root to this object, joined by "/".</summary>
    public string Path => Parent is null ? Name : $"{Parent.Path}/{Name}";

    /// <summary>Whether the activation hooks of its components have been called.</summary>
    internal bool IsActivated { get; private set; }

    /// <summary>The world's <see cref="World.TreeVersion"/> at the last activation. It tells what appeared after what.</summary>
    internal int ActivationVersion { get; private set; }

    // Activation: parents before children, siblings in order, components in stored order, each woken and then enabled.

    void ActivateIfDue()
    {
        if (!IsActivated && _isActive && (Parent is null || Parent.IsActivated)) Activate();
    }

    void Activate()
    {
        IsActivated = true;
        ActivationVersion = ++World.TreeVersion;
        VisitAll(_components, static component => component.Wake());
        VisitAll(_children, static child => child.ActivateIfDue());
    }

    /// <summary>
    /// Visits every item although the action may add, remove or reorder items. After a change it starts over, so the action must be
    /// idempotent.
    /// </summary>
    void VisitAll<T>(List<T> all, Action<T> turn) where T : class
    {
        for (int i = 0; i < all.Count && IsActivated; i++)
        {
            var one = all[i];
            turn(one);
            if (i >= all.Count || all[i] != one) i = -1;
        }
    }

    /// <summary>
    /// Deactivates children first, so that their parent is still running while they shut down. A hook may reactivate the object.
    /// </summary>
    void Deactivate()
    {
        if (!IsActivated) return;
        IsActivated = false;
        World.TreeVersion++;
        for (int i = _children.Count - 1; i >= 0 && !IsActivated; i--)
        {
            var child = _children[i];
            child.Deactivate();
            // The children changed meanwhile; start over so that none is skipped.
            if (i >= _children.Count || _children[i] != child) i = _children.Count;
        }
        for (int i = _components.Count - 1; i >= 0 && !IsActivated; i--)
        {
            if (i >= _components.Count) continue;
            var component = _components[i];
            component.StopRunning();
            component.StopRoutines();
            component.OnObjectDeactivated();
        }
    }

    /// <summary>Destroys the object and its descendants immediately; their hooks run inside this call.</summary>
    public void Destroy()
    {
        if (IsDestroyed) return;
        Deactivate();
        Detach();
        End();
        Unlink();
    }

    /// <summary>Otherwise a forgotten reference to one component would keep its whole scene in memory.</summary>
    void Unlink()
    {
        // A new list, because this may run in a loop over the old one.
        var children = _children;
        _children = [];
        foreach (var child in children)
        {
            child.Parent = null;
            child.Unlink();
        }
    }

    void End()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        for (int i = _children.Count - 1; i >= 0; i--)
            if (i < _children.Count) _children[i].End();
        for (int i = _components.Count - 1; i >= 0; i--)
            if (i < _components.Count) _components[i].End();
    }

    void Detach()
    {
        if (Parent is { } parent)
        {
            parent._children.Remove(this);
            parent.Transform.OnChildrenChanged();
        }
        else Scene.Remove(this);
        Parent = null;
    }

    public override string ToString() => IsDestroyed ? $"{Name} (destroyed)" : Path;
}
