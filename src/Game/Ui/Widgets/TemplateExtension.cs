namespace Kelvarin.Game;

/// <summary>Creates rows, icons and panels from the template that has the stored name of their class.</summary>
public static class TemplateExtension
{
    /// <summary>A new copy under <paramref name="parent"/>. The owner's asset root keeps the template loaded.</summary>
    public static T Instantiate<[FromTemplate] T>(this IAssetNode owner, SceneObject? parent) where T : Component =>
        AssetManager.RequireTemplate(typeof(T), owner.AssetRoot).Copy(parent).Get<T>()!;

    /// <summary>A pool of copies that is disposed together with its owner.</summary>
    /// <param name="initialize">Runs once for each new copy.</param>
    public static FreeUsedList<T> CreatePool<[FromTemplate] T>(this Component owner, Action<T>? initialize = null) where T : Component =>
        owner.CreatePool(AssetManager.TemplateNameOf(typeof(T)), initialize);

    /// <summary>A pool of copies of a named template, for a class that has several, such as a bubble for each side.</summary>
    public static FreeUsedList<T> CreatePool<T>(this Component owner, string template, Action<T>? initialize = null) where T : Component
    {
        return new(owner, Create);

        T Create()
        {
            // Created under the owner, so that it finds its asset root and its window while it is initialized.
            var item = AssetManager.RequireTemplate(typeof(T), owner.Object.GetAssetRoot(), template).Copy(owner.Object).Get<T>()!;
            initialize?.Invoke(item);
            return item;
        }
    }
}
