using System.Runtime.InteropServices;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ListArrangement { TopToBottom, BottomToTop, LeftToRight, RightToLeft }

/// <summary>
/// A list of any length in which only the items in view exist. It asks a provider for each of them. Items may differ in size and change
/// it at any time; what the player looks at stays where it is.
/// </summary>
public partial class ListView : ScrollView
{
    readonly List<ListItem> _shown = [];
    Func<ListView, int, ListItem?>? _provider;
    int _count;

    [Stored] public ListArrangement ArrangeType { get; set; }

    /// <summary>Items side by side in one line, in cells of equal width.</summary>
    [Stored] public int ItemsPerLine { get; set => field = Math.Max(1, value); } = 1;

    [Stored] public List<ListTemplate> Templates { get; set; } = [];

    public ListSettings Settings { get; set; } = new();

    public int Count => _count;

    /// <summary>Those that exist at the moment, in order; some may lie just outside the view.</summary>
    public ReadOnlySpan<ListItem> Shown => CollectionsMarshal.AsSpan(_shown);

    /// <summary>
    /// Begins to show items. The provider gets an index, takes an item with <see cref="NewItem(string)"/>, fills it and returns it;
    /// if it returns none, the list ends there.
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

    /// <summary>Goes back to the first item; or keeps the place, and then the items that are shown are not asked for again.</summary>
    public void SetCount(int count, bool resetPosition = true)
    {
        _count = Math.Max(0, count);
        Obey(new Command(resetPosition ? CommandKind.Reset : CommandKind.Recount));
    }

    /// <summary>Puts an item at the start of the view, as far as the list's end allows. Too large an index means the last item.</summary>
    public void MoveTo(int index, float offset = 0) => Obey(new Command(CommandKind.Move, index, offset));

    /// <summary>Asks for all shown items anew.</summary>
    public void Refresh() => Obey(new Command(CommandKind.Refresh));

    /// <summary>None when it is not shown.</summary>
    public ListItem? ShownItem(int index)
    {
        foreach (var item in _shown)
            if (item.Index == index) return item;
        return null;
    }

    /// <summary>An item from a template, for the provider to fill. The name is that of the template's object.</summary>
    public ListItem? NewItem(string templateName)
    {
        foreach (var template in Templates)
            if (template.Template.Live() is { } made && made.Name == templateName) return Take(template);
        Log.Warning($"{this} has no template \"{templateName}\"");
        return null;
    }

    public ListItem? NewItem(int template = 0) =>
        (uint)template < (uint)Templates.Count && Templates[template].Template.Live() is not null ? Take(Templates[template]) : null;

    /// <summary>Something in an item changed its size: places the others at once instead of before the next picture.</summary>
    public void ItemResized() => Fill();
}
