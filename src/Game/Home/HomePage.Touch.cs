namespace Kelvarin.Game;

public enum MenuState
{
    Normal,

    /// <summary>Icons can be moved.</summary>
    OnDrag,

    /// <summary>The pages follow a finger.</summary>
    Slide,
}

// Swiping the pages, and the long press after which icons can be moved.
partial class HomePage
{
    const float _switchTime = 0.5f, _dragPageInterval = 0.5f, _markAlpha = 0.5f;

    readonly TimerValueRef _pressTimer = new();
    int _currPage;
    double _lastDragPageTime = -_dragPageInterval;

    public MenuState State { get; private set; }

    public void ChangeState(MenuState state)
    {
        if (state != MenuState.Normal && State == (state == MenuState.OnDrag ? MenuState.Slide : MenuState.OnDrag)) return;
        if (state == MenuState.OnDrag) DoLogicPageOp(_currPage, static page => page.ShowAnchor());
        else if (State == MenuState.OnDrag) DoLogicPageOp(_currPage, static page => page.HideAnchor());
        State = state;
    }

    /// <summary>For the dock and one of the sliding pages.</summary>
    public void DoLogicPageOp(int page, Action<AppPage> op)
    {
        if (_pages.Count == 0) return;
        op(_pages[0]);
        if (page + 1 < _pages.Count) op(_pages[page + 1]);
    }

    /// <summary>Something else covers the page: whatever a finger had begun ends here.</summary>
    void EndTouch()
    {
        _pressTimer.Stop();
        if (State == MenuState.Slide) SnapToPage();
        ChangeState(MenuState.Normal);
    }

    void SnapToPage()
    {
        Scroll.KillTweens();
        Scroll.HorizontalNormalizedPosition = CaclPagePos(_currPage);
    }

    public bool OnBeginSp(PointerEvent e)
    {
        if (State != MenuState.Normal) return false;
        Scroll.KillTweens();
        Scroll.OnBeginDrag(e);
        State = MenuState.Slide;
        return true;
    }

    public bool OnDragSp(PointerEvent e)
    {
        if (State != MenuState.Slide) return false;
        Scroll.OnDrag(e);
        return true;
    }

    public bool OnEndDragSp(PointerEvent e)
    {
        if (State != MenuState.Slide) return false;
        Scroll.OnEndDrag(e);
        SwitchPage(GetSuitablePage(Scroll.HorizontalNormalizedPosition));
        State = MenuState.Normal;
        return true;
    }

    /// <summary>Where the row stands when this page is in view.</summary>
    public float CaclPagePos(int index) => SlidingPages <= 1 ? 0 : index / (SlidingPages - 1f);

    /// <summary>A quarter of a page turns to the next one, never further.</summary>
    public int GetSuitablePage(float position)
    {
        if (SlidingPages <= 1) return 0;
        int last = SlidingPages - 1;
        float way = (position - CaclPagePos(_currPage)) * last;
        return way >= 0.25f ? Math.Min(last, _currPage + 1) : way <= -0.25f ? Math.Max(0, _currPage - 1) : _currPage;
    }

    public void SwitchPage(int page)
    {
        Scroll.KillTweens();
        Scroll.ScrollXTo(CaclPagePos(page), _switchTime);
        if (page == _currPage) return;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_swipe");
        if (State == MenuState.OnDrag) DoLogicPageOp(_currPage, static left => left.HideAnchor());
        SetCurrentPage(page);
        if (State == MenuState.OnDrag) DoLogicPageOp(_currPage, static shown => shown.ShowAnchor());
    }

    /// <summary>Turns to the sliding page that holds this app, if one does.</summary>
    public void ShowPageOf(int appId)
    {
        int index = _pages.FindIndex(page => page.Contains(appId));
        if (index > 0) SwitchPage(index - 1);
    }

    void SetCurrentPage(int page)
    {
        FadeMark(_currPage, _markAlpha);
        FadeMark(page, 1);
        _currPage = page;
    }

    void FadeMark(int page, float alpha)
    {
        if (page < FlipMarks.ChildCount) FlipMarks.Child(page).Get<Graphic>()?.FadeTo(alpha, 0);
    }

    /// <summary>A finger comes down on an icon; if it stays, icons can be moved.</summary>
    public void OnPointerDown(PointerEvent e)
    {
        if (!_pressTimer.IsInRunning) this.AddTimer(_homePageCfg.Value.LongPressTime, OnLongPress, valueRef: _pressTimer);
    }

    void OnLongPress()
    {
        if (State == MenuState.Normal) ChangeState(MenuState.OnDrag);
    }

    public void OnPointerUp(PointerEvent e) => ClearPressTimer();

    public void ClearPressTimer() => _pressTimer.Stop();

    /// <summary>An icon is held at the left edge. One turn in half a second at most.</summary>
    public bool DragToPrevPage()
    {
        if (!TakeDragPageTurn() || _currPage == 0) return false;
        SwitchPage(_currPage - 1);
        return true;
    }

    /// <summary>An icon is held at the right edge.</summary>
    /// <param name="forceNew">The last page gets another one behind it, up to a limit.</param>
    public async CoroutineTask<bool> DragToNextPageAsync(bool forceNew)
    {
        if (!TakeDragPageTurn()) return false;
        if (_currPage == SlidingPages - 1)
        {
            if (!forceNew || SlidingPages >= _homePageCfg.Value.MaxPageNumber) return false;
            await AddUndockedPageAsync();
        }
        SwitchPage(_currPage + 1);
        return true;
    }

    /// <summary>Whether the last turn at an edge was long enough ago.</summary>
    public bool CheckDragPageInterval() => World.Clock.RealTime - _lastDragPageTime >= _dragPageInterval;

    bool TakeDragPageTurn()
    {
        if (!CheckDragPageInterval()) return false;
        _lastDragPageTime = World.Clock.RealTime;
        return true;
    }
}
