namespace Kelvarin.Engine;

// Its components: adding them and finding them by class, base class or interface.
partial class SceneObject
{
    /// <summary>Adds a component; on an active object its wake hook runs inside this call.</summary>
    public T Add<T>() where T : Component, new() => (T)Add(new T());

    /// <summary>
    /// The same for a component made elsewhere, with its members already set. A rect transform takes the place of a plain one;
    /// an object that has the transform already keeps and returns its own.
    /// </summary>
    public Component Add(Component component)
    {
        if (IsDestroyed) throw new InvalidOperationException($"{Name} is gone and takes no {component.GetType().Name}");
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

    /// <summary>The component of this kind, added first where there is none.</summary>
    public T Require<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Parents first. A hook may add or destroy objects, so the lists are read by index.</summary>
    internal void RunCreateHooks()
    {
        for (int i = 0; i < _components.Count; i++) _components[i].Create();
        for (int i = 0; i < _children.Count; i++) _children[i].RunCreateHooks();
    }

    internal void Remove(Component component) => _components.Remove(component);

    /// <summary>The first component that is a T.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T found) return found;
        return null;
    }

    /// <summary>The nearest one on this object or above it.</summary>
    public T? GetInParents<T>() where T : class
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first one on this object or below it, depth first, inactive objects included unless told otherwise.</summary>
    public T? GetInChildren<T>(bool onlyActive = false) where T : class
    {
        if (onlyActive && !_isActive) return null;
        if (Get<T>() is { } own) return own;
        foreach (var child in _children)
            if (child.GetInChildren<T>(onlyActive) is { } found) return found;
        return null;
    }

    /// <summary>All on this object and below it, depth first, its own first.</summary>
    public List<T> GetAllInChildren<T>(bool onlyActive = false) where T : class
    {
        var found = new List<T>();
        GetAllInChildren(found, onlyActive);
        return found;
    }

    /// <summary>The same into a list that the caller keeps.</summary>
    public void GetAllInChildren<T>(List<T> found, bool onlyActive = false) where T : class
    {
        if (onlyActive && !_isActive) return;
        foreach (var component in _components)
            if (component is T one) found.Add(one);
        foreach (var child in _children) child.GetAllInChildren(found, onlyActive);
    }
}
