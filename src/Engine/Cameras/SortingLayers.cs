namespace Kelvarin.Engine;

/// <summary>The named sorting layers of renderers, in drawing order.</summary>
public static class SortingLayers
{
    static readonly string[] _names = ["Background", "Floor", "Default", "Actor", "Foreground", "Effect", "Overlay"];

    public static IReadOnlyList<string> Names => _names;

    /// <summary>Unknown names count as "Default".</summary>
    public static int Named(string name) => Array.IndexOf(_names, name) is >= 0 and var place ? place : Named("Default");
}
