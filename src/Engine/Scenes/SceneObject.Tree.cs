namespace Kelvarin.Engine;

// The hierarchy: parents, siblings, and look-up by name and index.
partial class SceneObject
{
    public int ChildCount => _children.Count;

    /// <summary>Returns the child at this index. The exception for a missing one names the object.</summary>
    public SceneObject Child(int index) => (uint)index < (uint)_children.Count
        ? _children[index]
        : throw new ArgumentOutOfRangeException(nameof(index), $"{Path} has {_children.Count} children, so there is none at index {index}");

    /// <summary>
    /// Moves the object under another parent, or to the root of its scene for null. It keeps its local transform, or with
    /// <paramref name="keepWorld"/> its world transform.
    /// </summary>
    public void SetParent(SceneObject? parent, bool keepWorld = false)
    {
        if (parent == Parent || IsDestroyed) return;
        if (parent?.IsDescendantOf(this) == true) throw new InvalidOperationException($"{Path} can't become its own descendant");
        if (parent is { IsDestroyed: true })
            throw new InvalidOperationException($"{Path} cannot move below {parent.Name}, which is destroyed");

        var place = keepWorld ? Transform.WorldPlace : default;
        bool staysActive = _isActive && (parent is null || parent.IsActivated);
        if (!staysActive) Deactivate();
        // The hooks may have destroyed or moved this object or the parent.
        if (IsDestroyed || !staysActive && IsActivated) return;
        if (parent is not null && (parent.IsDestroyed || parent.IsDescendantOf(this)))
        {
            ActivateIfDue();
            return;
        }
        Detach();
        Parent = parent;
        if (parent is null) Scene.Add(this);
        else
        {
            parent._children.Add(this);
            parent.Transform.OnChildrenChanged();
            MoveToScene(parent.Scene);
        }
        World.TreeVersion++;
        Transform.MarkMoved();
        Transform.OnParentChanged();
        if (keepWorld) Transform.WorldPlace = place;
        ActivateIfDue();
    }

    internal void MoveToScene(Scene scene)
    {
        if (Scene == scene) return;
        if (Parent is null)
        {
            Scene.Remove(this);
            scene.Add(this);
        }
        Scene = scene;
        foreach (var child in _children) child.MoveToScene(scene);
    }

    /// <summary>The index among its siblings; later ones draw on top. A value that is too large means last.</summary>
    public int SiblingIndex
    {
        get => Siblings.IndexOf(this);
        set
        {
            if (IsDestroyed) return;
            var siblings = Siblings;
            int from = siblings.IndexOf(this), to = Math.Clamp(value, 0, siblings.Count - 1);
            if (from == to) return;
            siblings.RemoveAt(from);
            siblings.Insert(to, this);
            World.TreeVersion++;
            Parent?.Transform.OnChildrenChanged();
        }
    }

    public void MoveToFront() => SiblingIndex = int.MaxValue;
    public void MoveToBack() => SiblingIndex = 0;

    List<SceneObject> Siblings => Parent?._children ?? Scene.Objects;

    /// <summary>Finds a direct child by name, or a descendant by a path with "/". Returns null if there is none.</summary>
    public SceneObject? Find(ReadOnlySpan<char> path)
    {
        int slash = path.IndexOf('/');
        var name = slash < 0 ? path : path[..slash];
        foreach (var child in _children)
        {
            if (!name.SequenceEqual(child.Name)) continue;
            if (slash < 0) return child;
            if (child.Find(path[(slash + 1)..]) is { } found) return found;
        }
        return null;
    }

    public bool IsDescendantOf(SceneObject other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at == other) return true;
        return false;
    }
}
