namespace Kelvarin.Engine;

// Item placement. Positions are relative to the view's start, so that the millionth row is as precise as the first.
partial class ListView
{
    /// <summary>Guards against an endless loop with items of zero height.</summary>
    const int MaxLines = 500;

    /// <summary>The first instantiated line, and its offset from the view's start.</summary>
    int _first;
    float _edge;

    /// <summary>The provider returned null, so the list ends there for now.</summary>
    bool _ended;
    bool _filling, _fillAgain;

    /// <summary>The average line length, for estimating the list's total length.</summary>
    float _usual = 100;

    int LineCount => (_count + ItemsPerLine - 1) / ItemsPerLine;
    int ShownLines => (_shown.Count + ItemsPerLine - 1) / ItemsPerLine;

    bool IsVertical => ArrangeType is ListArrangement.TopToBottom or ListArrangement.BottomToTop;
    private protected override bool IsReversed => ArrangeType is ListArrangement.BottomToTop or ListArrangement.RightToLeft;
    Axis Along => IsVertical ? Axis.Y : Axis.X;

    float LengthOf(ListItem item) => (IsVertical ? item.RectTransform.Height : item.RectTransform.Width) + item.Padding;

    /// <summary>A line is as long as its longest item.</summary>
    float LineLength(int line)
    {
        float length = 0;
        foreach (var item in ItemsOf(line)) length = Math.Max(length, LengthOf(item));
        return length;
    }

    ReadOnlySpan<ListItem> ItemsOf(int line)
    {
        int first = line * ItemsPerLine;
        return Shown[first..Math.Min(first + ItemsPerLine, _shown.Count)];
    }

    /// <summary>Returns a visible line's offset from the view's start.</summary>
    float StartOf(int line)
    {
        float start = _edge;
        for (int i = 0; i < line - _first && i < ShownLines; i++) start += LineLength(i);
        return start;
    }

    float ShownEnd => StartOf(_first + ShownLines);

    /// <summary>Recycles distant items, requests the ones that come near, and positions all of them.</summary>
    void Fill()
    {
        // The provider may itself change the list.
        if (_filling)
        {
            _fillAgain = true;
            return;
        }
        if (_provider is null || Content.Live() is null) return;
        _filling = true;
        for (int round = 0; round < 3; round++)
        {
            _fillAgain = false;
            RunCommands();
            World.Part<Layouts>().Flush();
            ReplaceDestroyed();
            KeepPlace();
            FillOnce();
            if (!_fillAgain) break;
        }
        PutBackKept();
        _filling = false;
        Place();
        UpdateNearest();
        if (!_hasJumped) return;
        _hasJumped = false;
        ClampToEnds();
    }

    /// <summary>Replaces items that were destroyed from outside the list.</summary>
    void ReplaceDestroyed()
    {
        for (int i = 0; i < _shown.Count; i++)
        {
            if (!_shown[i].IsDestroyed) continue;
            if (Ask(_shown[i].Index) is { } again) _shown[i] = again;
            else RecycleFrom(i);
        }
    }

    void FillOnce()
    {
        float view = ViewLength(Along);
        while (ShownLines > 1 && _edge + LineLength(0) < -Settings.RecycleDistance)
        {
            _edge += LineLength(0);
            _first++;
            Recycle(0, Math.Min(ItemsPerLine, _shown.Count));
        }
        while (ShownLines > 1 && ShownEnd - LineLength(ShownLines - 1) > view + Settings.RecycleDistance)
        {
            int start = (ShownLines - 1) * ItemsPerLine;
            Recycle(start, _shown.Count - start);
            _ended = false;
        }

        CompleteLastLine();
        float end = ShownEnd;
        while (ShownLines < MaxLines && !_ended && _first + ShownLines < LineCount && end < view + Settings.NewItemDistance)
        {
            if (!AddLine(_first + ShownLines, _shown.Count)) _ended = true;
            end = ShownEnd;
        }
        while (ShownLines < MaxLines && _first > 0 && _edge > -Settings.NewItemDistance)
        {
            if (!AddLine(_first - 1, 0)) break;
            _first--;
            _edge -= LineLength(0);
        }
        if (_shown.Count > 0) _usual = Math.Max(1, (ShownEnd - _edge) / ShownLines);
    }

    /// <summary>Fills up the last line if the count has grown since it was created.</summary>
    void CompleteLastLine()
    {
        for (int next = _first * ItemsPerLine + _shown.Count; _shown.Count % ItemsPerLine != 0 && next < _count && !_ended; next++)
        {
            if (Ask(next) is { } item) _shown.Add(item);
            else _ended = true;
        }
    }

    /// <summary>Returns false if the provider didn't supply all items. The last line may be incomplete.</summary>
    bool AddLine(int line, int place)
    {
        int first = line * ItemsPerLine, wanted = Math.Min(first + ItemsPerLine, _count) - first, added = 0;
        for (; added < wanted && Ask(first + added) is { } item; added++) _shown.Insert(Math.Min(place + added, _shown.Count), item);
        if (added < wanted && place == 0 && _shown.Count > added) Recycle(0, added);
        // The provider has just set the items' texts, and their sizes are needed now.
        if (added > 0) World.Part<Layouts>().Flush();
        return added > 0 && added == wanted;
    }

    /// <summary>
    /// Keeps the scroll position stable after items changed size: those above the view grow upwards, and a view at the end of the list
    /// stays at the end.
    /// </summary>
    void KeepPlace()
    {
        float start = _edge, above = 0, all = 0;
        for (int line = 0; line < ShownLines; line++)
        {
            float before = _shown[line * ItemsPerLine].PlacedLength;
            if (before == 0) return;
            all += LineLength(line) - before;
            start += before;
            if (start <= 0) above = all;
        }
        bool wasAtEnd = _first + ShownLines == LineCount && MathF.Abs(start - ViewLength(Along)) < 2;
        _edge -= wasAtEnd ? all : above;
    }

    void Place()
    {
        float start = _edge, across = (IsVertical ? Content!.Rect.Width : Content!.Rect.Height) / ItemsPerLine;
        for (int line = 0; line < ShownLines; line++)
        {
            for (int i = line * ItemsPerLine, end = Math.Min(i + ItemsPerLine, _shown.Count), column = 0; i < end; i++, column++)
                Place(_shown[i], start, column * across, across);
            start += _shown[line * ItemsPerLine].PlacedLength = LineLength(line);
        }
    }

    void Place(ListItem item, float start, float aside, float across)
    {
        var rect = item.RectTransform;
        var (size, pivot) = (rect.Size, rect.Pivot);
        int edge = IsVertical != IsReversed ? 1 : 0;
        // On the cross axis an item keeps its own anchors, unless it shares its line or its template offsets it.
        bool isFree = ItemsPerLine == 1 && item.StartOffset == 0;
        if (IsVertical)
        {
            float y = edge == 1 ? -start - size.Y * (1 - pivot.Y) : start + size.Y * pivot.Y;
            float x = isFree
                ? rect.AnchoredPosition.X
                : item.StartOffset + aside + (ItemsPerLine > 1 ? (across - size.X) / 2 : 0) + size.X * pivot.X;
            (rect.AnchorMin, rect.AnchorMax) = isFree
                ? (rect.AnchorMin with { Y = edge }, rect.AnchorMax with { Y = edge })
                : (new(0, edge), new(0, edge));
            rect.AnchoredPosition = new(x, y);
        }
        else
        {
            float x = edge == 1 ? -start - size.X * (1 - pivot.X) : start + size.X * pivot.X;
            float y = isFree
                ? rect.AnchoredPosition.Y
                : -item.StartOffset - aside - (ItemsPerLine > 1 ? (across - size.Y) / 2 : 0) - size.Y * (1 - pivot.Y);
            (rect.AnchorMin, rect.AnchorMax) = isFree
                ? (rect.AnchorMin with { X = edge }, rect.AnchorMax with { X = edge })
                : (new(edge, 1), new(edge, 1));
            rect.AnchoredPosition = new(x, y);
        }
        if (rect.Size != size) rect.Size = size;
    }

    /// <summary>Clamps the scroll position after a jump, so that no gap shows at either end.</summary>
    void ClampToEnds()
    {
        for (int i = 0; i < 4 && Overshoot(Along) is not 0 and var over; i++) Shift(Along, -over);
    }

    private protected override float Overshoot(Axis axis)
    {
        if (axis != Along) return 0;
        float over = 0, view = ViewLength(axis);
        if (_first == 0 && _edge > 0 || _shown.Count == 0) over = -_edge;
        else if (_first + ShownLines >= LineCount || _ended)
        {
            // A list shorter than the view is aligned to its start.
            float gap = view - ShownEnd, space = _first == 0 ? -_edge : float.PositiveInfinity;
            if (gap > 0) over = Math.Min(gap, space);
        }
        return IsReversed ? -over : over;
    }

    private protected override void Shift(Axis axis, float distance)
    {
        if (axis != Along || distance == 0) return;
        _edge -= IsReversed ? -distance : distance;
        Fill();
    }

    private protected override (float Before, float After) Hidden(Axis axis)
    {
        if (axis != Along) return default;
        float passed = _first * _usual - _edge, left = ShownEnd - ViewLength(axis);
        if (_first + ShownLines < LineCount && !_ended) left += (LineCount - _first - ShownLines) * _usual;
        return IsReversed ? (left, passed) : (passed, left);
    }

    private protected override float Extent => _count;

    private protected override void SetNormalizedOffset(Axis axis, float share)
    {
        if (axis != Along || LineCount == 0) return;
        if (IsReversed) share = 1 - share;
        float passed = share * Math.Max(0, LineCount * _usual - ViewLength(axis));
        int line = Math.Clamp((int)(passed / _usual), 0, LineCount - 1);
        MoveTo(line * ItemsPerLine, line * _usual - passed);
    }

    private protected override float VisibleFraction(Axis axis) =>
        axis == Along && LineCount > 0 ? Math.Min(1, ViewLength(axis) / (LineCount * _usual)) : 1;

    protected override void OnLateFrame()
    {
        (Horizontal, Vertical) = (!IsVertical, IsVertical);
        base.OnLateFrame();
        Fill();
        Snap();
    }
}
