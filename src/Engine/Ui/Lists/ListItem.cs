using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>One row, page or cell of a <see cref="ListView"/>. It is recycled for another index after it leaves the view.</summary>
public partial class ListItem : UiComponent
{
    /// <summary>The index that it currently shows.</summary>
    public int Index { get; internal set; } = -1;

    /// <summary>The name of the template that it was created from.</summary>
    public string TemplateName { get; internal set; } = "";

    public ListView? List { get; internal set; }

    /// <summary>False for a new item. The provider sets it after its one-time setup.</summary>
    [Stored] public bool IsInitialized { get; set; }

    /// <summary>The spacing after this item, from its template.</summary>
    [Stored] public float Padding { get; set; }

    /// <summary>The offset from the list's left (or top) edge, from its template.</summary>
    [Stored] public float StartOffset { get; set; }

    /// <summary>Free for the provider's use, for example to cache the item's main component.</summary>
    public object? UserObject { get; set; }

    // Also free for use. A new item starts with the values of its template.
    [Stored] public int UserInt1 { get; set; }
    [Stored] public int UserInt2 { get; set; }
    [Stored] public string UserString1 { get; set; } = "";
    [Stored] public string UserString2 { get; set; } = "";

    /// <summary>How far its line is from the list's snap point, for pages that fade or shrink beside it.</summary>
    public float SnapDistance { get; internal set; }

    /// <summary>Called when the item stops showing its index: it left the view or is about to be refilled.</summary>
    public Action? Recycled { get; set; }

    /// <summary>The length of its line at the last layout; 0 for a new item.</summary>
    internal float PlacedLength;

    /// <summary>Its upper left corner relative to the view's upper left corner, y up.</summary>
    public Vector2 Corner
    {
        get
        {
            if (List is null) return default;
            var (view, own) = (List.Window, RectTransform.Rect);
            var place = view.ToLocalPoint(RectTransform.ToWorldPoint(new(own.X, own.YMax, 0)));
            return new(place.X - view.Rect.X, place.Y - view.Rect.YMax);
        }
    }
}
