using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ListArrangement { TopToBottom, BottomToTop, LeftToRight, RightToLeft }

/// <summary>
/// A virtualized list: only the items in view exist, and a provider fills them. Items may differ in size and change it at any time without
/// moving what the player is looking at.
/// </summary>
public partial class ListView : ScrollView
{
    readonly List<ListItem> _shown = [];
    Func<ListView, int, ListItem?>? _provider;
    int _count;

    [Stored] public ListArrangement ArrangeType { get; set; }

    /// <summary>The number of items per line, in cells of equal width.</summary>
    [Stored] public int ItemsPerLine { get; set => field = Math.Max(1, value); } = 1;

    [Stored] public List<ListTemplate> Templates { get; set; } = [];

    public ListSettings Settings { get; set; } = new();

    public int Count => _count;

    /// <summary>The instantiated items in order; some may be just outside the view.</summary>
    public ReadOnlySpan<ListItem> Shown => CollectionsMarshal.AsSpan(_shown);

    /// <summary>
    /// Starts the list. The provider receives an index, takes an item with <see cref="NewItem(string)"/>, fills it and returns it; if it
    /// returns null, the list ends there.
    /// </summary>
    public void Begin(int count, Func<ListView, int, ListItem?> provider, ListSettings? settings = null)
    {
        _provider = provider;
        if (settings is not null) Settings = settings;
        (Horizontal, Vertical) = (!IsVertical, IsVertical);
        if (Content.Live() is null) Content = new SceneObject("items", Window.Object) { IsTransient = true }.Add<RectTransform>();
        Content!.Fill();
        foreach (var template in Templates) Prepare(template);
        SetCount(count);
    }

    /// <summary>
    /// Sets the item count and scrolls to the first item. If the position is kept instead, the visible items aren't refilled.
    /// </summary>
    public void SetCount(int count, bool resetPosition = true)
    {
        // While it springs back to an end that moves now, the list would go on without a brake.
        if (Overshoot(Along) != 0) StopMovement();
        _count = Math.Max(0, count);
        Execute(new Command(resetPosition ? CommandKind.Reset : CommandKind.Recount));
    }

    /// <summary>
    /// Adds items, in whole lines, before the first one. The view keeps showing the same items, also while it moves, and doesn't refill
    /// them.
    /// </summary>
    public void Prepend(int count)
    {
        if (count <= 0) return;
        _count += count;
        Execute(new Command(CommandKind.Prepend, count));
    }

    /// <summary>Scrolls an item to the start of the view, as far as the list's end allows. The index is clamped.</summary>
    public void MoveTo(int index, float offset = 0) => Execute(new Command(CommandKind.Move, index, offset));

    /// <summary>Refills all visible items through the provider.</summary>
    public void Refresh() => Execute(new Command(CommandKind.Refresh));

    /// <summary>Returns the item for this index, or null if it isn't instantiated.</summary>
    public ListItem? ShownItem(int index)
    {
        foreach (var item in _shown)
            if (item.Index == index) return item;
        return null;
    }

    /// <summary>Returns a pooled or new item for the provider to fill. The name is that of the template's object.</summary>
    public ListItem? NewItem(string templateName)
    {
        foreach (var template in Templates)
            if (template.Template.Live() is { } made && made.Name == templateName) return Take(template);
        Log.Warning($"{this} has no template \"{templateName}\"");
        return null;
    }

    public ListItem? NewItem(int template = 0) =>
        (uint)template < (uint)Templates.Count && Templates[template].Template.Live() is not null ? Take(Templates[template]) : null;
}
