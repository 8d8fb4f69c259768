namespace Kelvarin.Game;

/// <summary>A page of a <see cref="PageView"/>.</summary>
public interface IPageable
{
    void Initialize(PageView pageView);
    void Refresh(int pageIndex);
}

/// <summary>
/// A horizontal pager with an indicator dot for each page. A flick turns one page, and a slow drag settles on the nearest. It needs a
/// left-to-right, snapping <see cref="ListView"/> on its object.
/// </summary>
public partial class PageView : Widget
{
    static readonly Color Grey = new(0.5f, 0.5f, 0.5f, 1);

    /// <summary>The template of one page.</summary>
    [Stored, Template] string prefabName = "";
    [Stored] Image[] _dotObjs = [];
    [Stored] int _pageCount;

    /// <summary>The minimum speed of a flick, in units per second.</summary>
    [Stored] double _minVelForSlide = 50;

    ListView _loopList = null!;

    protected override void OnWake()
    {
        base.OnWake();
        _loopList = Get<ListView>()!;
        _loopList.DragEnded.Add(OnEndDrag);
        _loopList.NearestChanged.Add(OnSnapNearestChanged);
        // Snap at any speed.
        _loopList.Begin(_pageCount, OnGetItemByIndex, new ListSettings { SnapSpeedThreshold = 1L << 31 });
    }

    ListItem? OnGetItemByIndex(ListView list, int index)
    {
        if ((uint)index >= (uint)_pageCount || list.NewItem(prefabName.Prefab()) is not { } item) return null;
        if (!item.IsInitialized)
        {
            item.IsInitialized = true;
            item.UserObject = item.Get<IPageable>();
            (item.UserObject as IPageable)?.Initialize(this);
        }
        (item.UserObject as IPageable)?.Refresh(index);
        return item;
    }

    void OnEndDrag()
    {
        int nearest = _loopList.NearestIndex;
        if (_loopList.ShownItem(nearest) is not { } item)
        {
            _loopList.ClearSnap();
            return;
        }
        float speed = _loopList.Velocity.X;
        _loopList.SnapTo(Math.Abs(speed) < _minVelForSlide ? nearest : TurnedTo(nearest, item.Corner.X, speed));
    }

    /// <summary>Returns the page that a flick goes to, counted from the page being left (the nearest one or its neighbour).</summary>
    static int TurnedTo(int nearest, float corner, float speed)
    {
        bool isBack = speed > 0;
        if (corner > 0) return isBack ? nearest - 1 : nearest;
        if (corner < 0) return isBack ? nearest : nearest + 1;
        return isBack ? nearest - 1 : nearest + 1;
    }

    void OnSnapNearestChanged(ListItem item)
    {
        int page = _loopList.NearestIndex;
        if (page < 0 || page >= Math.Min(_pageCount, _dotObjs.Length)) return;
        for (int i = 0; i < _dotObjs.Length; i++) _dotObjs[i].Color = i == page ? Color.White : Grey;
    }
}
