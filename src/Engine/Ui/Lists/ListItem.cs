using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>One row, page or cell of a <see cref="ListView"/>; it is used again for another index when it has left the view.</summary>
public partial class ListItem : UiComponent
{
    /// <summary>What it shows at the moment.</summary>
    public int Index { get; internal set; } = -1;

    /// <summary>The name of the template that it was made from.</summary>
    public string TemplateName { get; internal set; } = "";

    public ListView? List { get; internal set; }

    /// <summary>False when the item has just been made. The provider prepares it once and sets this.</summary>
    [Stored] public bool IsInitialized { get; set; }

    /// <summary>Free room after it, from its template.</summary>
    [Stored] public float Padding { get; set; }

    /// <summary>Its distance from the list's left (or upper) edge, from its template.</summary>
    [Stored] public float StartOffset { get; set; }

    /// <summary>For the provider: whatever belongs to this item, such as its main component.</summary>
    public object? UserObject { get; set; }

    /// <summary>Called when it stops showing its index: it left the view, or it is about to be filled anew.</summary>
    public Action? Recycled { get; set; }

    /// <summary>Its line's length when it was last placed; 0 for a new one.</summary>
    internal float PlacedLength;

    /// <summary>Its upper left corner, from the view's upper left corner, y upwards.</summary>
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
