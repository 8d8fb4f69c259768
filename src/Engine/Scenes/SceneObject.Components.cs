namespace Kelvarin.Engine;

// Adding components and finding them by class, base class or interface.
partial class SceneObject
{
    /// <summary>Adds a component; on an active object its wake hook runs inside this call.</summary>
    public T Add<T>() where T : Component, new() => (T)Add(new T());

    /// <summary>
    /// Adds an existing component instance. A rect transform replaces a plain transform; if the object already has that kind of transform,
    /// it keeps and returns its own.
    /// </summary>
    public Component Add(Component component)
    {
        if (IsDestroyed) throw new InvalidOperationException($"{Name} is destroyed and can't take a {component.GetType().Name}");
        if (component is Transform && component.GetType().IsInstanceOfType(Transform)) return Transform;
        component.Attach(this);
        if (component is Transform transform)
        {
            transform.Replace(Transform);
            Transform = transform;
            _components[0] = transform;
            transform.MarkMoved();
            transform.OnParentChanged();
        }
        else _components.Add(component);
        if (IsActivated) component.Wake();
        return component;
    }

    /// <summary>Returns the component of this type, adding it if there is none.</summary>
    public T Require<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Parents first. A hook may add or destroy objects, so the lists are read by index.</summary>
    internal void RunCreateHooks()
    {
        for (int i = 0; i < _components.Count; i++) _components[i].Create();
        for (int i = 0; i < _children.Count; i++) _children[i].RunCreateHooks();
    }

    internal void Remove(Component component) => _components.Remove(component);

    /// <summary>Returns the first component that is a T, or null.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found) return found;
        return null;
    }

    /// <summary>Returns the first T on this object or its nearest ancestor that has one, or null.</summary>
    public T? GetInParents<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>Returns the first T on this object or its descendants (depth first), or null.</summary>
    public T? GetInChildren<T>(bool onlyActive = false) where T : class
    {
        if (onlyActive && !_isActive) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in _children)
            if (child.GetInChildren<T>(onlyActive) is { } found) return found;
        return null;
    }

    /// <summary>Returns every T on this object and its descendants, depth first.</summary>
    public List<T> GetAllInChildren<T>(bool onlyActive = false) where T : class
    {
        var found = new List<T>();
        GetAllInChildren(found, onlyActive);
        return found;
    }

    /// <summary>Collects every T on this object and its descendants into the caller's list, without allocating.</summary>
    public void GetAllInChildren<T>(List<T> found, bool onlyActive = false) where T : class
    {
        if (onlyActive && !_isActive) return;
        foreach (var component in _components)
            if (component is T one) found.Add(one);
        foreach (var child in _children) child.GetAllInChildren(found, onlyActive);
    }
}
