namespace Kelvarin.Game;

public static class FindDeepChild
{
    /// <summary>
    /// Finds a descendant by its name, or by a path with "/". A direct child wins; otherwise the children are searched depth first.
    /// </summary>
    public static Transform? Search(Transform target, string name)
    {
        if (target.Object.Find(name) is { } child) return child.Transform;
        for (int i = 0; i < target.Object.ChildCount; i++)
            if (Search(target.Object.Child(i).Transform, name) is { } found) return found;
        return null;
    }
}
