using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

// Lists that come to rest on an item: pages, wheels, carousels.
partial class ListView
{
    int _snapTarget = -1;

    /// <summary>Comes to rest with an item on the snap point.</summary>
    [Stored] public bool ItemSnapEnable { get; set; }

    /// <summary>The snap point, as a share of the view from its lower left corner.</summary>
    [Stored] public Vector2 ViewPortSnapPivot { get; set; }

    /// <summary>The point of the item that comes to lie there.</summary>
    [Stored] public Vector2 ItemSnapPivot { get; set; }

    /// <summary>The item nearest to the snap point; -1 in an empty list.</summary>
    public int NearestIndex { get; private set; } = -1;

    /// <summary>Tells the item that has become the nearest one, also while the list is dragged.</summary>
    public Signal<ListItem> NearestChanged { get; } = new();

    /// <summary>Goes softly to an item and stays there until it is moved. It needn't be shown yet.</summary>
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

    void Snap()
    {
        if (!ItemSnapEnable || IsDragging || _shown.Count == 0) return;
        if (_snapTarget < 0)
        {
            if (IsGliding || Velocity.Length() > Settings.SnapSpeedThreshold) return;
            _snapTarget = NearestIndex;
            StopMovement();
        }
        float way = WayTo(_snapTarget);
        if (MathF.Abs(way) < 0.01f) return;
        float step = MathF.Abs(way) < 1 ? way : way * (1 - MathF.Exp(-12 * Math.Min(World.Clock.UnscaledDelta, 0.05f)));
        _edge -= step;
        Fill();
        // At the ends of the list no item can reach the point.
        ComeBack();
    }

    void TellNearest()
    {
        ListItem? nearest = null;
        float least = float.PositiveInfinity, start = _edge;
        float point = Pivot(ViewPortSnapPivot) * ViewLength(Along), share = Pivot(ItemSnapPivot);
        for (int line = 0; line < ShownLines; line++)
        {
            var item = _shown[line * ItemsPerLine];
            float length = item.PlacedLength, way = MathF.Abs(start + (length - item.Padding) * share - point);
            if (way < least - 0.01f) (nearest, least) = (item, way);
            start += length;
        }
        int index = nearest?.Index ?? -1;
        if (index == NearestIndex) return;
        NearestIndex = index;
        if (nearest is not null) NearestChanged.Invoke(nearest);
    }

    /// <summary>How far the list has to go on until the item lies on the snap point; a guess for one that isn't shown.</summary>
    float WayTo(int index)
    {
        float view = ViewLength(Along), point = Pivot(ViewPortSnapPivot) * view;
        int line = index / ItemsPerLine, shown = line - _first;
        float start = shown < 0 ? _edge + shown * _usual : shown >= ShownLines ? ShownEnd + (shown - ShownLines) * _usual : StartOf(line);
        float length = shown >= 0 && shown < ShownLines ? LineLength(shown) - _shown[shown * ItemsPerLine].Padding : _usual;
        return start + length * Pivot(ItemSnapPivot) - point;
    }

    /// <summary>As a share from the list's start.</summary>
    float Pivot(Vector2 pivot)
    {
        float share = IsVertical ? 1 - pivot.Y : pivot.X;
        return IsReversed ? 1 - share : share;
    }
}
