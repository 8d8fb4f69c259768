namespace Kelvarin.Game;

/// <summary>
/// A carousel. Curves from 0 to 1 give each item's position, scale, alpha and depth along the loop, with the centre at 0.5. Await it to
/// continue when it comes to rest.
/// </summary>
public partial class CycleScrollView : UiComponent
{
    const float LeastDrag = 0.1f, SettledDistance = 0.0001f;

    [Stored] public Curve PositionCurve;
    [Stored] public Curve ScaleCurve;
    [Stored] public Curve AlphaCurve;
    [Stored] public Curve DepthCurve;

    /// <summary>The duration of a glide, in seconds.</summary>
    [Stored] public float LerpDuration = 0.3f;

    /// <summary>The fraction of the loop turned per unit dragged.</summary>
    [Stored] public float SlideFactor = 0.001f;

    /// <summary>The item that is centred at first; an index out of range means <see cref="CenterIndex"/>.</summary>
    [Stored] public int StartCenterIndex = -1;
    [Stored] public float YAxisOffset;

    List<CycleScrollViewItem> _listCycleScrollViewItems = [];
    CycleScrollViewItem? _lastCenterItem;
    float _factor, _totalHorizontalWidth, _curHorizontalValue, _latHorizontalValue, _currentDuration;
    bool _isOrdered, _isGliding;
    OrderedAwaiter? _orderedAwaiter;

    public List<CycleScrollViewItem> ListSortedItems { get; private set; } = [];
    public int CenterIndex { get; private set; }
    public CycleScrollViewItem? CurrentCenterItem { get; private set; }

    public bool CanSlide => !_isGliding;

    /// <summary>True while the carousel is at rest with all items in place.</summary>
    public bool IsOrdered => _isOrdered;

    protected override void OnFirstFrame() => PlaceItems();

    /// <summary>Finds and places the items, once. The first frame does this too, but may come after the carousel has been drawn.</summary>
    public void PlaceItems()
    {
        if (CurrentCenterItem is not null) return;
        _listCycleScrollViewItems = Object.GetAllInChildren<CycleScrollViewItem>();
        int count = _listCycleScrollViewItems.Count;
        if (count == 0) return;
        _factor = 1f / count;
        CenterIndex = count % 2 == 1 ? count / 2 : count - 1;
        for (int i = 0; i < count; i++)
        {
            _listCycleScrollViewItems[i].Initialize(this, i, _factor * (CenterIndex - i));
            _listCycleScrollViewItems[i].SetSelectState(false);
        }
        if ((uint)StartCenterIndex >= (uint)count) StartCenterIndex = CenterIndex;
        ListSortedItems = [.. _listCycleScrollViewItems];
        _totalHorizontalWidth = RectTransform.Width;
        CurrentCenterItem = _listCycleScrollViewItems[StartCenterIndex];
        _curHorizontalValue = 0.5f - CurrentCenterItem.CenterOffSet;
        LerpTweenToTarget(0, _curHorizontalValue, needTween: false);
    }

    void LerpTweenToTarget(float originValue, float targetValue, bool needTween)
    {
        _isOrdered = false;
        (_latHorizontalValue, _curHorizontalValue, _currentDuration) = (originValue, targetValue, 0);
        if (needTween)
        {
            _isGliding = true;
            return;
        }
        _latHorizontalValue = targetValue;
        UpdateScrollView(targetValue);
        OnTweenOver();
    }

    protected override void OnLateFrame()
    {
        if (!_isGliding) return;
        _currentDuration = Math.Min(_currentDuration + World.Clock.Delta, LerpDuration);
        float share = LerpDuration > 0 ? _currentDuration / LerpDuration : 1;
        UpdateScrollView(float.Lerp(_latHorizontalValue, _curHorizontalValue, share));
        if (share < 1) return;
        _isGliding = false;
        OnTweenOver();
    }

    void OnTweenOver()
    {
        SortItems();
        if (_lastCenterItem != CurrentCenterItem) _lastCenterItem?.SetSelectState(false);
        CurrentCenterItem?.SetSelectState(true);
        _orderedAwaiter?.Invoke();
    }

    void UpdateScrollView(float value)
    {
        foreach (var item in _listCycleScrollViewItems)
        {
            float place = item.CenterOffSet + value;
            place -= MathF.Floor(place);
            float scale = ScaleCurve.At(place);
            item.RectTransform.AnchoredPosition = new(PositionCurve.At(place) * _totalHorizontalWidth, YAxisOffset);
            item.RectTransform.LocalScale = new(scale, scale, 1);
            item.SetItemAlpha(AlphaCurve.At(place));
            item.SetItemDepth(DepthCurve.At(place), _listCycleScrollViewItems.Count);
        }
    }

    void SortItems()
    {
        ListSortedItems.Sort(static (a, b) => a.RectTransform.AnchoredPosition.X.CompareTo(b.RectTransform.AnchoredPosition.X));
        for (int i = 0; i < ListSortedItems.Count; i++) ListSortedItems[i].DisplayIndex = i;
        _isOrdered = true;
    }

    /// <summary>Glides this item to the centre, unless it is already there or the carousel is moving.</summary>
    public void SetHorizontalTargetItemIndex(CycleScrollViewItem item)
    {
        if (!_isGliding && item != CurrentCenterItem) GlideTo(item);
    }

    void GlideTo(CycleScrollViewItem item)
    {
        if (item != CurrentCenterItem) (_lastCenterItem, CurrentCenterItem) = (CurrentCenterItem, item);
        LerpTweenToTarget(_curHorizontalValue, _curHorizontalValue - FromMiddle(item), needTween: true);
    }

    /// <summary>Returns the item's shortest offset from the centre, from -0.5 to 0.5.</summary>
    float FromMiddle(CycleScrollViewItem item)
    {
        float distance = item.CenterOffSet + _curHorizontalValue - 0.5f;
        return distance - MathF.Round(distance);
    }

    public void SwitchToNext() => SwitchBy(1);
    public void SwitchToPrevious() => SwitchBy(-1);

    void SwitchBy(int step)
    {
        if (_isGliding || CurrentCenterItem is not { } center) return;
        int count = _listCycleScrollViewItems.Count;
        SetHorizontalTargetItemIndex(_listCycleScrollViewItems[(center.CurveOffSetIndex + step + count) % count]);
    }

    /// <param name="distance">The distance dragged to the right, in screen units.</param>
    public void OnDrag(float distance)
    {
        if (Math.Abs(distance) < LeastDrag || ListSortedItems.Count == 0) return;
        // A drag interrupts a glide.
        _isGliding = false;
        var (first, last) = (ListSortedItems[0], ListSortedItems[^1]);
        LerpTweenToTarget(_curHorizontalValue, _curHorizontalValue + distance * SlideFactor, needTween: false);
        if (ListSortedItems[0] == last) last.OnTranslated();
        else if (ListSortedItems[^1] == first) first.OnTranslated();
    }

    /// <summary>Glides the nearest item to the centre.</summary>
    public void OnEndDrag()
    {
        if (_listCycleScrollViewItems.MinBy(item => Math.Abs(FromMiddle(item))) is { } nearest) GlideTo(nearest);
    }

    public OrderedAwaiter GetAwaiter() => _orderedAwaiter ??= new(this);

    /// <summary>Finishes a glide or a drag that was interrupted when the carousel was hidden.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        if (_isOrdered && CurrentCenterItem is { } center && Math.Abs(FromMiddle(center)) < SettledDistance) return;
        OnEndDrag();
        if (!_isGliding) return;
        _isGliding = false;
        LerpTweenToTarget(_curHorizontalValue, _curHorizontalValue, needTween: false);
    }

    protected override void OnDisable() => _isGliding = false;
}

/// <summary>Completes when the carousel is at rest.</summary>
public sealed class OrderedAwaiter(CycleScrollView view) : Awaiter
{
    public override bool IsCompleted => view.IsOrdered;

    internal void Invoke() => Continue();
}
