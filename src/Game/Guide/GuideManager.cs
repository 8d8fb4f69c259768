namespace Kelvarin.Game;

/// <summary>Something that a guide can point at by its name.</summary>
public interface IFocusAble
{
    string FocusName { get; }
    SceneObject Object { get; }
}

/// <summary>Leads new players. Whatever it may point at registers here while it can be seen.</summary>
public static class GuideManager
{
    static readonly Dictionary<string, IFocusAble> _focus = [];

    /// <summary>A guide is running: then nothing else explains itself.</summary>
    public static bool IsGuiding => false;

    /// <summary>Everything that has registered, by its name. <see cref="GetFocus"/> also checks that it can be seen.</summary>
    public static IReadOnlyDictionary<string, IFocusAble> Focus => _focus;

    /// <summary>The latest one of a name counts, unless the former can still be seen. One without a name is left out.</summary>
    public static void RegisterFocus(IFocusAble target)
    {
        if (!string.IsNullOrWhiteSpace(target.FocusName) && GetFocus(target.FocusName) is null) _focus[target.FocusName] = target;
    }

    public static void RemoveFocus(IFocusAble target)
    {
        if (!string.IsNullOrWhiteSpace(target.FocusName) && _focus.GetValueOrDefault(target.FocusName) == target)
            _focus.Remove(target.FocusName);
    }

    /// <summary>None while nothing of that name can be seen.</summary>
    public static IFocusAble? GetFocus(string name) =>
        _focus.GetValueOrDefault(name) is Destroyable { IsDestroyed: false } and IFocusAble { Object.IsActiveInTree: true } found
            ? found
            : null;
}
