using NetMsg.App;

namespace Kelvarin.Game;

// The pages: how they are stored, and where apps come and go. The first entry is the dock, which doesn't slide.
partial class HomePage
{
    readonly List<AppPage> _pages = [];

    /// <summary>The pages come over the first frames. Until then none may be added, and what there is isn't the layout.</summary>
    bool _hasPages;

    int SlidingPages => _pages.Count - 1;

    async CoroutineTask LoadPage()
    {
        // What lies below this page wakes after it.
        await AwaiterHelper.Yield;
        if (IsDestroyed || Player.Instance is null) return;
        CenterPages();
        var installed = Player.Current.AppSets.GetApplicationIds();
        if (PageLayout.Read(PlayerPersistent.Current?.PageSaveInfo) is { Pages: var layout }) await ReadSaveInfo(layout, installed);
        else await GenerateFixedPage(installed);
        while (FlipMarks.ChildCount < SlidingPages) AddFlipMark();
        // There is always a page to drag something to.
        if (SlidingPages == 1) await AddUndockedPageAsync().While(this);
        SetCurrentPage(0);
        SnapToPage();
        _hasPages = true;
    }

    /// <summary>What is left of the screen beside a page lies on both sides of the row, so that one page fills the view.</summary>
    void CenterPages()
    {
        var row = Grid.Get<HorizontalLayoutGroup>()!;
        float side = (int)((CanvasHelper.ScreenWidth - Grid.Object.GetInChildren<LayoutElement>()!.PreferredWidth) * 0.5f);
        row.Padding = row.Padding with { Left = side, Right = side };
    }

    async CoroutineTask ReadSaveInfo(List<int[]> layout, HashSet<int> installed)
    {
        for (int i = 0; i < layout.Count; i++)
        {
            // The player may open an app that is a scene before the last page is there.
            await AwaiterHelper.YieldCheck.While(this);
            var page = i < InitAppPages.Length ? InitAppPages[i] : CreateUndockedPage();
            // A page may have other places than when it was stored.
            int places = i < InitAppPages.Length ? _homePageCfg.Value.AppPosInit[i].AnchorNumber : _homePageCfg.Value.UndockedPageNum;
            page.Initialize(places, layout[i], installed, isSlide: i != 0);
            _pages.Add(page);
        }
        await AnchoredNotShowApp(installed).While(this);
    }

    async CoroutineTask GenerateFixedPage(HashSet<int> installed)
    {
        for (int i = 0; i < InitAppPages.Length; i++)
        {
            await AwaiterHelper.YieldCheck.While(this);
            var init = _homePageCfg.Value.AppPosInit[i];
            InitAppPages[i].Initialize(init.AnchorNumber, init.AppIds, installed, isSlide: i != 0);
            _pages.Add(InitAppPages[i]);
        }
        await AnchoredNotShowApp(installed).While(this);
        StoreLayout();
    }

    /// <summary>Apps that came since the layout was stored.</summary>
    async CoroutineTask AnchoredNotShowApp(HashSet<int> rest)
    {
        foreach (int id in rest) await Place(id);
    }

    /// <summary>Keeps the layout; it is in the database a second later.</summary>
    public void WriteSaveInfo()
    {
        if (_hasPages) StoreLayout();
    }

    /// <inheritdoc cref="WriteSaveInfo"/>
    public void MarkDirty() => WriteSaveInfo();

    void StoreLayout()
    {
        if (PlayerPersistent.Current is not { } settings) return;
        var layout = _pages.ConvertAll(page => page.GetSaveInfo());
        while (layout.Count > 2 && Array.TrueForAll(layout[^1], id => id == 0)) layout.RemoveAt(layout.Count - 1);
        settings.PageSaveInfo = DatabaseHelper.Serialize(new PageLayout { Pages = layout });
    }

    AppPage CreateUndockedPage()
    {
        var page = this.Instantiate<AppPage>(Grid.Object);
        page.Object.IsActive = true;
        return page;
    }

    void AddFlipMark() => "AppPageFlip".LoadGameObject(AssetRoot).Copy(FlipMarks);

    /// <summary>Adds an empty page at the end and shows it.</summary>
    public async CoroutineTask<AppPage> AddUndockedPageAsync()
    {
        await AwaiterHelper.YieldCheck.While(this);
        var page = CreateUndockedPage();
        page.Initialize(_homePageCfg.Value.UndockedPageNum, isSlide: true);
        _pages.Add(page);
        AddFlipMark();
        // The row is laid out at the end of this frame.
        await AwaiterHelper.Yield;
        if (!IsDestroyed) Scroll.HorizontalNormalizedPosition = 1;
        return page;
    }

    /// <summary>Gives a new app the first free place.</summary>
    public async CoroutineTask InstallNewApp(int id, bool backToMain)
    {
        while (!_hasPages && !IsDestroyed) await AwaiterHelper.Yield;
        if (!IsDestroyed) await Place(id);
    }

    async CoroutineTask Place(int id)
    {
        if (IsDestroyed || _pages.Exists(page => page.Contains(id))) return;
        foreach (var page in _pages)
            if (page.InstallNewApp(id)) return;
        var added = await AddUndockedPageAsync().While(this);
        added.InstallNewApp(id);
        SwitchPage(SlidingPages - 1);
        StoreLayout();
    }

    /// <summary>The app leaves the phone, here and at the server.</summary>
    public void RemoveApp(int appId)
    {
        if (_pages.Exists(page => page.RemoveApp(appId))) Player.Current.AppSets.RemoveAppReq(appId);
    }

    /// <summary>Of several icons of that kind the first one has the dot.</summary>
    public void SetNotice(AppType appType, bool set)
    {
        foreach (var page in _pages)
            if (page.SetNotice((int)appType, set)) return;
    }
}
