using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

// Snapping to items, for pagers, pickers and carousels.
partial class ListView
{
    int _snapTarget = -1;

    /// <summary>Whether the list comes to rest with an item on the snap point.</summary>
    [Stored] public bool ItemSnapEnable { get; set; }

    /// <summary>The snap point, normalized from the view's lower left corner.</summary>
    [Stored] public Vector2 ViewPortSnapPivot { get; set; }

    /// <summary>The normalized point of an item that is aligned with the snap point.</summary>
    [Stored] public Vector2 ItemSnapPivot { get; set; }

    /// <summary>The item nearest to the snap point; -1 in an empty list.</summary>
    public int NearestIndex { get; private set; } = -1;

    /// <summary>Raised with the item that has become the nearest, also during a drag.</summary>
    public Signal<ListItem> NearestChanged { get; } = new();

    /// <summary>Scrolls smoothly to an item, which needn't be visible yet.</summary>
    public void SnapTo(int index)
    {
        if (_count == 0) return;
        _snapTarget = Math.Clamp(index, 0, _count - 1);
        StopMovement();
    }

    public void ClearSnap() => _snapTarget = -1;

    public override void OnBeginDrag(PointerEvent e)
    {
        base.OnBeginDrag(e);
        if (IsDragging) ClearSnap();
    }

    public override void OnWheel(PointerEvent e)
    {
        base.OnWheel(e);
        if (IsGliding) ClearSnap();
    }

    /// <summary>Less than an item would snap back.</summary>
    private protected override float NotchLength => ItemSnapEnable ? Math.Max(ScrollSensitivity, _usual) : ScrollSensitivity;

    void Snap()
    {
        if (!ItemSnapEnable || IsDragging || _shown.Count == 0) return;
        if (_snapTarget < 0)
        {
            if (IsGliding || Velocity.Length() > Settings.SnapSpeedThreshold) return;
            _snapTarget = NearestIndex;
            StopMovement();
        }
        float distance = DistanceTo(_snapTarget);
        if (MathF.Abs(distance) < 0.01f) return;
        float step = MathF.Abs(distance) < 1 ? distance : distance * (1 - MathF.Exp(-12 * Math.Min(World.Clock.UnscaledDelta, 0.05f)));
        _edge -= step;
        Fill();
        // At the ends of the list no item can reach the point.
        ClampToEnds();
    }

    void UpdateNearest()
    {
        ListItem? nearest = null;
        float least = float.PositiveInfinity, start = _edge;
        float point = Pivot(ViewPortSnapPivot) * ViewLength(Along), share = Pivot(ItemSnapPivot);
        for (int line = 0; line < ShownLines; line++)
        {
            var item = _shown[line * ItemsPerLine];
            float length = item.PlacedLength, distance = MathF.Abs(start + (length - item.Padding) * share - point);
            if (distance < least - 0.01f) (nearest, least) = (item, distance);
            foreach (var cell in ItemsOf(line)) cell.SnapDistance = distance;
            start += length;
        }
        int index = nearest?.Index ?? -1;
        if (index == NearestIndex) return;
        NearestIndex = index;
        if (nearest is not null) NearestChanged.Invoke(nearest);
    }

    /// <summary>Returns the distance that brings the item to the snap point; an estimate if it isn't instantiated.</summary>
    float DistanceTo(int index)
    {
        float view = ViewLength(Along), point = Pivot(ViewPortSnapPivot) * view;
        int line = index / ItemsPerLine, shown = line - _first;
        float start = shown < 0 ? _edge + shown * _usual : shown >= ShownLines ? ShownEnd + (shown - ShownLines) * _usual : StartOf(line);
        float length = shown >= 0 && shown < ShownLines ? LineLength(shown) - _shown[shown * ItemsPerLine].Padding : _usual;
        return start + length * Pivot(ItemSnapPivot) - point;
    }

    /// <summary>Converts a pivot to a fraction measured from the list's start.</summary>
    float Pivot(Vector2 pivot)
    {
        float share = IsVertical ? 1 - pivot.Y : pivot.X;
        return IsReversed ? 1 - share : share;
    }
}
