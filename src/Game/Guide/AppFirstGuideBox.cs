using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>An app introduces itself, page by page, before its window opens for the first time.</summary>
public partial class AppFirstGuideBox : AssetRootWidget, IKeyLayer
{
    static readonly ActionAwaiter _nothingToShow = new();
    [Stored] Label _title;

    /// <summary>Holds a tab for each page.</summary>
    [Stored] Transform _topBarParent;
    [Stored] Image _mainImg;

    /// <summary>Seen while the box opens, in place of the card.</summary>
    [Stored] SceneObject _startGo;
    [Stored] SceneObject _card;
    [Stored] FrameAnimation _startAni;
    [Stored] Label _textInfo;
    [Stored] Button _button;

    readonly ActionAwaiter _onCompleted = new();
    readonly VirtualAssetRoot _virtualRoot = new();
    readonly List<TabBarItem> _topBarItemList = [];
    FreeUsedList<TabBarItem>? _freeUsed;
    Animator _overAni = null!;
    AppType _curAppType;
    AppGuideCfg? _currentAppGuide;
    int _currentPageId;

    static AppFirstGuideBox() => _nothingToShow.Completed();

    public static AppFirstGuideBox AppBox => CanvasHelper.Popup<AppFirstGuideBox>();

    AppGuideCfgs Cfg => Helper.getCfg<AppGuideCfgs>(this);

    AppGuidePage[] Pages => _currentAppGuide?.AppGuidePages ?? [];

    /// <summary>Goes on when the app has introduced itself, at once when it has done so before.</summary>
    public static ActionAwaiter CheckHasShowed(AppType appType)
    {
        if (GuideManager.IsGuiding || Player.Instance is not { } player || player.AppSets.HasGuided(appType)) return _nothingToShow;
        var box = AppBox;
        // An app with nothing to say opens at once.
        if (box.Cfg[(int)appType] is not { AppGuidePages.Length: > 0 }) return _nothingToShow;
        box.StartGuide(appType);
        return box._onCompleted;
    }

    protected override void OnWake()
    {
        base.OnWake();
        _overAni = Get<Animator>()!;
        _freeUsed = this.CreatePool<TabBarItem>();
        _button.Clicked.Add(OnClickButton);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        AssetManager.Release(_virtualRoot);
    }

    public void StartGuide(AppType appType)
    {
        _curAppType = appType;
        Object.MoveToFront();
        Object.IsActive = true;
        (_startGo.IsActive, _card.IsActive) = (true, false);
        AudioManager.Play(AudioChannelType.Foreground, Cfg.StartAudio);
        _startAni.Play(() =>
        {
            (_startGo.IsActive, _card.IsActive) = (false, true);
            Show(_curAppType);
        });
    }

    public void Show(AppType appType)
    {
        _currentAppGuide = Cfg[(int)appType];
        if (Pages.Length == 0)
        {
            OnPlayOver();
            return;
        }
        _title.Text = _currentAppGuide!.Title;
        foreach (var page in Pages)
        {
            var tab = _freeUsed!.Alloc(_topBarParent.Object);
            tab.Icon = (page.GuideType switch
            {
                AppGuideType.Reward => Cfg.AppBarReward,
                AppGuideType.Relevance => Cfg.AppBarAssociated,
                _ => Cfg.AppBarFunc,
            }).LoadSprite(_virtualRoot);
            _topBarItemList.Add(tab);
        }
        ShowPage(0);
    }

    public void ShowPage(int pageId)
    {
        SelectTab(pageId);
        if (pageId >= Pages.Length) return;
        var page = Pages[pageId];
        _mainImg.Sprite = page.PageImage.LoadSprite(_virtualRoot);
        _textInfo.Text = page.Content;
        _button.Interactable = false;
        StopRoutines();
        Run(CountDown());
    }

    void SelectTab(int pageId)
    {
        _currentPageId = pageId;
        for (int i = 0; i < _topBarItemList.Count; i++) _topBarItemList[i].IsChosed = i == pageId;
    }

    /// <summary>A page wants to be read before it can be left.</summary>
    IEnumerator<Wait> CountDown()
    {
        var caption = _button.Object.GetInChildren<Label>()!;
        for (float left = Cfg.AppCountTime; left > 0; left--)
        {
            caption.Text = left.ToString();
            yield return Wait.Seconds(Cfg.AppCountInterval);
        }
        caption.Text = _currentPageId < Pages.Length - 1 ? Cfg.AppNextPage : Cfg.AppCompleted;
        _button.Interactable = true;
    }

    public void OnClickButton()
    {
        if (_currentPageId >= Pages.Length - 1) GuideOver();
        else ShowPage(_currentPageId + 1);
    }

    public void GuideOver()
    {
        _button.Interactable = false;
        SelectTab(_currentPageId + 1);
        _overAni.SetBool("IsDo", true);
        AudioManager.Play(AudioChannelType.Foreground, Cfg.OverAudio);
    }

    /// <summary>The closing animation has ended: the app may open.</summary>
    [ClipCall]
    public void OnPlayOver()
    {
        _overAni.SetBool("IsDo", false);
        Object.IsActive = false;
        Player.Instance?.AppSets.GuideComplete(_curAppType);
        _currentAppGuide = null;
        _topBarItemList.Clear();
        _freeUsed!.Recycle();
        AssetManager.Release(_virtualRoot);
        _onCompleted.Invoke();
    }
}
