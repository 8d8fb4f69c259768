namespace Kelvarin.Engine;

// Its place among the others: parents, siblings, look-up by name and by index.
partial class SceneObject
{
    public int ChildCount => _children.Count;

    /// <summary>Content and code agree on the order of children; a missing one is told by name.</summary>
    public SceneObject Child(int index) => (uint)index < (uint)_children.Count
        ? _children[index]
        : throw new ArgumentOutOfRangeException(nameof(index), $"{Path} has {_children.Count} children and no number {index}");

    /// <summary>
    /// Moves it under another parent (none: to the top of its scene). Its local place stays as it is, or, when asked, its place in the
    /// world.
    /// </summary>
    public void SetParent(SceneObject? parent, bool keepWorld = false)
    {
        if (parent == Parent || IsDestroyed) return;
        if (parent?.IsDescendantOf(this) == true) throw new InvalidOperationException($"{Path} cannot move below itself");
        if (parent is { IsDestroyed: true }) throw new InvalidOperationException($"{Path} cannot move below {parent.Name}, which is gone");

        var place = keepWorld ? Transform.WorldPlace : default;
        bool staysActive = _isActive && (parent is null || parent.IsActivated);
        if (!staysActive) Deactivate();
        // Its hooks may have ended it, moved it elsewhere, or done so with the parent.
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

    /// <summary>Position among its siblings; later ones are drawn over earlier ones. Too large means last.</summary>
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

    /// <summary>A direct child by name, or one further below by a path with "/".</summary>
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
