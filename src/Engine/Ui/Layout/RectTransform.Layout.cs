using System.Numerics;

namespace Kelvarin.Engine;

// Layout state: the measured sizes, cached until the content changes.
partial class RectTransform
{
    internal LayoutGroup? Layout;
    internal LayoutElement? Element;
    internal ContentSizeFitter? Fitter;
    internal bool IsLayoutDirty;

    LayoutSize _wantedWidth, _wantedHeight;
    float _heightFor;
    bool _widthKnown, _heightKnown, _isArranged, _isNoted, _isBeingPlaced;
    Vector2 _arrangedSize;

    /// <summary>Marks this rectangle and its enclosing groups for layout before the next draw, or at <see cref="ForceLayout"/>.</summary>
    public void InvalidateLayout()
    {
        var at = this;
        while (true)
        {
            at._widthKnown = at._heightKnown = at._isArranged = false;
            if (!at.IsInGroup) break;
            at = (RectTransform)at.Parent!;
        }
        if (at.Layout is not null || at.Fitter is not null) World.Part<Layouts>().Add(at);
    }

    /// <summary>Runs all pending layout now, so that sizes and positions can be read.</summary>
    public void ForceLayout() => World.Part<Layouts>().Flush();

    internal bool IsLaidOut => Object.IsActive && Element is not { IgnoreLayout: true };

    bool IsInGroup => Parent is RectTransform { Layout: not null } && Element is not { IgnoreLayout: true };

    internal LayoutSize MeasureWidth()
    {
        if (_widthKnown) return _wantedWidth;
        _widthKnown = true;
        var own = Layout?.MeasureWidth() ?? new LayoutSize(0, Graphic?.PreferredWidth ?? 0, 0);
        return _wantedWidth = Element?.Width(own) ?? own;
    }

    internal LayoutSize MeasureHeight(float width)
    {
        if (_heightKnown && _heightFor == width) return _wantedHeight;
        (_heightKnown, _heightFor) = (true, width);
        var own = Layout?.MeasureHeight(width) ?? new LayoutSize(0, Graphic?.PreferredHeight(width) ?? 0, 0);
        return _wantedHeight = Element?.Height(own) ?? own;
    }

    /// <summary>The width it has when no group controls it.</summary>
    internal float OwnWidth => Fitter?.Width(this) ?? Size.X;
    internal float OwnHeight(float width) => Fitter?.Height(this, width) ?? Size.Y;

    /// <summary>Positions it within its group, by the offset between their upper left corners.</summary>
    internal void Place(float left, float down, float width, float height) => Place(left, down, width, height, Vector2.One);

    /// <param name="scale">The part of its own scale that is included in the width and the height.</param>
    internal void Place(float left, float down, float width, float height, Vector2 scale)
    {
        _isBeingPlaced = true;
        AnchorMin = AnchorMax = new(0, 1);
        SizeDelta = new(scale.X > 0 ? width / scale.X : SizeDelta.X, scale.Y > 0 ? height / scale.Y : SizeDelta.Y);
        AnchoredPosition = new(left + width * Pivot.X, -down - height * (1 - Pivot.Y));
        _isBeingPlaced = false;
        Arrange();
    }

    /// <summary>Fits it to its content if it is the outermost affected rectangle, then arranges its children.</summary>
    internal void Refit()
    {
        // It may have joined a group since it was invalidated.
        if (Fitter is not null && !IsInGroup)
        {
            float width = OwnWidth;
            _isBeingPlaced = true;
            Size = new(width, OwnHeight(width));
            _isBeingPlaced = false;
        }
        Arrange();
    }

    internal void ArrangeIfResized()
    {
        _isNoted = false;
        if (!IsDestroyed && Size != _arrangedSize) InvalidateLayout();
    }

    void Arrange()
    {
        if (_isArranged && Size == _arrangedSize) return;
        (_isArranged, _arrangedSize) = (true, Size);
        Layout?.Arrange(_arrangedSize);
    }

    internal override void OnChildrenChanged()
    {
        if (Layout is not null) InvalidateLayout();
    }

    internal override void OnParentChanged()
    {
        InvalidateLayout();
        NoteResized();
    }

    private protected override void OnScaled()
    {
        if (Parent is RectTransform { Layout: LineLayoutGroup { CountsChildScale: true } }) InvalidateLayout();
    }

    void OnResized()
    {
        if (!_isBeingPlaced && Parent is RectTransform { Layout: not null }) InvalidateLayout();
        NoteResized();
    }

    /// <summary>Invalidates the groups and fitters on this rectangle and on the descendants that stretch with it.</summary>
    void NoteResized()
    {
        if ((Layout is not null || Fitter is not null) && !_isNoted)
        {
            _isNoted = true;
            World.Part<Layouts>().MarkResized(this);
        }
        foreach (var child in Object.ChildSpan)
            if (child.Rect is { } rect && rect.AnchorMin != rect.AnchorMax) rect.NoteResized();
    }
}
