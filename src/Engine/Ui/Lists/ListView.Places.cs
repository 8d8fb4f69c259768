namespace Kelvarin.Engine;

// Where the items lie. Only distances from the view's start are kept, so that the millionth row stands as exactly as the first.
partial class ListView
{
    /// <summary>More lines at once mean that nothing fits: items without any height.</summary>
    const int MostLines = 500;

    /// <summary>The first line that exists, and how far behind the view's start it begins.</summary>
    int _first;
    float _edge;

    /// <summary>The provider had no item where one was due, so the list ends there for now.</summary>
    bool _ended;
    bool _filling, _fillAgain;

    /// <summary>Average length of a line, to guess the length of the list.</summary>
    float _usual = 100;

    int LineCount => (_count + ItemsPerLine - 1) / ItemsPerLine;
    int ShownLines => (_shown.Count + ItemsPerLine - 1) / ItemsPerLine;

    bool IsVertical => ArrangeType is ListArrangement.TopToBottom or ListArrangement.BottomToTop;
    bool IsReversed => ArrangeType is ListArrangement.BottomToTop or ListArrangement.RightToLeft;
    Axis Along => IsVertical ? Axis.Y : Axis.X;

    float LengthOf(ListItem item) => (IsVertical ? item.RectTransform.Height : item.RectTransform.Width) + item.Padding;

    /// <summary>The longest item counts for its line.</summary>
    float LineLength(int line)
    {
        float length = 0;
        for (int i = line * ItemsPerLine, end = Math.Min(i + ItemsPerLine, _shown.Count); i < end; i++)
            length = Math.Max(length, LengthOf(_shown[i]));
        return length;
    }

    /// <summary>A shown line's distance from the view's start.</summary>
    float StartOf(int line)
    {
        float start = _edge;
        for (int i = 0; i < line - _first && i < ShownLines; i++) start += LineLength(i);
        return start;
    }

    float ShownEnd => StartOf(_first + ShownLines);

    /// <summary>Takes back what is out of reach, asks for what comes near, and puts everything in its place.</summary>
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
            CarryOutOrders();
            World.Part<Layouts>().Flush();
            ReplaceGone();
            KeepPlace();
            FillOnce();
            if (!_fillAgain) break;
        }
        PutBackKept();
        _filling = false;
        Place();
        TellNearest();
        if (!_hasJumped) return;
        _hasJumped = false;
        ComeBack();
    }

    /// <summary>Somebody destroyed an item instead of changing the list.</summary>
    void ReplaceGone()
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
        while (ShownLines < MostLines && !_ended && _first + ShownLines < LineCount && end < view + Settings.NewItemDistance)
        {
            if (!AddLine(_first + ShownLines, _shown.Count)) _ended = true;
            end = ShownEnd;
        }
        while (ShownLines < MostLines && _first > 0 && _edge > -Settings.NewItemDistance)
        {
            if (!AddLine(_first - 1, 0)) break;
            _first--;
            _edge -= LineLength(0);
        }
        if (_shown.Count > 0) _usual = Math.Max(1, (ShownEnd - _edge) / ShownLines);
    }

    /// <summary>More items may have come since it was made.</summary>
    void CompleteLastLine()
    {
        for (int next = _first * ItemsPerLine + _shown.Count; _shown.Count % ItemsPerLine != 0 && next < _count && !_ended; next++)
        {
            if (Ask(next) is { } item) _shown.Add(item);
            else _ended = true;
        }
    }

    /// <summary>False when the provider had not all of its items. At the end of the list it shows what there is.</summary>
    bool AddLine(int line, int place)
    {
        int first = line * ItemsPerLine, wanted = Math.Min(first + ItemsPerLine, _count) - first, added = 0;
        for (; added < wanted && Ask(first + added) is { } item; added++) _shown.Insert(Math.Min(place + added, _shown.Count), item);
        if (added < wanted && place == 0 && _shown.Count > added) Recycle(0, added);
        // Sizes count from here on, and the item's texts are set only now.
        if (added > 0) World.Part<Layouts>().Flush();
        return added > 0 && added == wanted;
    }

    /// <summary>
    /// Items changed their size since they were placed: those above the view grow upwards, and who looks at the end of the list goes on
    /// seeing it.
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
        // Across the list an item keeps its own anchors, unless it shares its line or its template shifts it.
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

    /// <summary>Leaves no gap at either end after a jump.</summary>
    void ComeBack()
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
            // A list shorter than the view lies at its start.
            float gap = view - ShownEnd, room = _first == 0 ? -_edge : float.PositiveInfinity;
            if (gap > 0) over = Math.Min(gap, room);
        }
        return IsReversed ? -over : over;
    }

    private protected override void Shift(Axis axis, float way)
    {
        if (axis != Along || way == 0) return;
        _edge -= IsReversed ? -way : way;
        Fill();
    }

    private protected override float NormalizedOffset(Axis axis)
    {
        if (axis != Along) return axis == Axis.X ? 0 : 1;
        float passed = _first * _usual - _edge, left = ShownEnd - ViewLength(axis);
        if (_first + ShownLines < LineCount && !_ended) left += (LineCount - _first - ShownLines) * _usual;
        if (passed + left <= 0.01f) return axis == Axis.X ? 0 : 1;
        float share = passed / (passed + left);
        return IsReversed ? 1 - share : share;
    }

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
