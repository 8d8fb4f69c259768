namespace Kelvarin.Desktop.Gallery;

/// <summary>
/// Makes a static class a page of the gallery. Its <c>public static void Build(SceneObject page)</c> fills the area below the tabs,
/// 1080 × 1644 units, when the page is first shown.
/// </summary>
/// <param name="name">The name of its tab, for visits.</param>
/// <param name="caption">Two or three characters.</param>
[AttributeUsage(AttributeTargets.Class)]
sealed class GalleryPageAttribute(string name, string caption) : Attribute
{
    public string Name => name;
    public string Caption => caption;

    /// <summary>Tabs are sorted by this, then by name.</summary>
    public int Order { get; init; } = 100;

    /// <summary>The page loads templates or other assets, so the game's archive is opened first.</summary>
    public bool NeedsContent { get; init; }
}
