namespace Kelvarin.Game;

/// <summary>An app's icon on the home page: a tap opens the app, a long press lets it be dragged elsewhere.</summary>
[Child<Transform>(1)]
public partial class AppBox : Selectable, IBeginDrag, IDragFilter, IEndDrag, IFocusAble, IAssetNode, IThemeElement
{
    IAssetRoot? _root;
    Label _appName = null!;
    Image _image = null!;
    SceneObject _noticePointObj = null!;
    PageBox _parent = null!;
    bool _isCanSlide;

    /// <summary>The place under the finger that drags this icon.</summary>
    PageBox? _dragIn;

    /// <summary>The installed app's id; 0 while the place is empty.</summary>
    public int AppId { get; private set; }

    public bool IsInDragging { get; private set; }

    public string FocusName { get; private set; } = "";

    public IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);

    static HomePage? Home => HomePage.Instance;

    internal void Initialize(PageBox parent)
    {
        _parent = parent;
        _appName = Object.GetInChildren<Label>()!;
        _image = Get<Image>()!;
        _noticePointObj = Object.Child(1);
        Object.IsActive = false;
    }

    /// <param name="appId">0 empties the place.</param>
    /// <param name="isSlide">A swipe that begins on it turns the pages.</param>
    public void SetApp(int appId, bool isSlide)
    {
        GuideManager.RemoveFocus(this);
        (AppId, FocusName, _isCanSlide) = (appId, $"App{appId}", isSlide);
        Object.Name = FocusName;
        if (appId == 0 || Look(PlayerTheme) is not { } look)
        {
            Clear();
            return;
        }
        Show(look);
        Object.IsActive = true;
        GuideManager.RegisterFocus(this);
        RefreshNotice(Player.Current.AppSets.GetApplication(appId)!.CfgId);
    }

    public void Clear()
    {
        AppId = 0;
        Object.IsActive = false;
    }

    static int PlayerTheme => Player.Instance?.Setting.ThemeId ?? 1;

    (string Icon, string Name)? Look(int themeId) =>
        Player.Instance?.AppSets.GetApplication(AppId) is { } app ? app.Look(themeId, AssetRoot) : null;

    void Show((string Icon, string Name) look) => (_image.Sprite, _appName.Text) = (look.Icon.LoadSprite(AssetRoot), look.Name);

    void IFocusAble.Reveal() => Home?.ShowPageOf(AppId);

    public void RefreshTheme(int themeId)
    {
        if (AppId != 0 && Look(themeId) is { } look) Show(look);
    }

    public void RefreshNotice(int appType)
    {
        if (appType != 0) _noticePointObj.IsActive = Notifier.CheckNotice(appType);
    }

    /// <summary>False when it is another app.</summary>
    public bool SetNotice(int appType, bool set)
    {
        if (AppId == 0 || Player.Instance?.AppSets.GetApplication(AppId)?.CfgId != appType) return false;
        _noticePointObj.IsActive = set;
        return true;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (AppId != 0) GuideManager.RegisterFocus(this);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        GuideManager.RemoveFocus(this);
        // A window or a call covers the page: the end of the drag will never be heard.
        if (!IsInDragging) return;
        _dragIn = null;
        Drop();
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        Home?.OnPointerDown(e);
    }

    public override void OnPointerUp(PointerEvent e)
    {
        base.OnPointerUp(e);
        if (Home is not { } home) return;
        home.OnPointerUp(e);
        if (home.State == MenuState.Normal && e.IsTapOn(Object)) AppLauncher.Open(AppId);
        else if (home.State == MenuState.OnDrag && !IsInDragging) home.ChangeState(MenuState.Normal);
    }

    /// <summary>The pages turn sideways, and an icon can be moved after a long press.</summary>
    bool IDragFilter.FollowsDrag(PointerEvent e) => Home is { } home && (home.State == MenuState.OnDrag || _isCanSlide && e.IsHorizontal);

    public void OnBeginDrag(PointerEvent e)
    {
        if (Home is not { } home) return;
        if (home.State == MenuState.Normal && _isCanSlide) home.OnBeginSp(e);
        if (home.State == MenuState.OnDrag && AppBoxDragItem.Instance is { AppId: 0 } item)
        {
            // The move that begins the drag may already have left its own place.
            (IsInDragging, _dragIn) = (true, e.Entered.Live()?.GetInParents<PageBox>());
            item.Show(this, _appName.Text, _image.Sprite);
            AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_swipe");
            AlphaHide();
            // Its place counts as empty and shows that.
            GuideManager.RemoveFocus(this);
            AppId = 0;
            _parent.ShowAnchor();
        }
    }

    public void OnDrag(PointerEvent e)
    {
        if (Home is not { } home) return;
        if (home.State == MenuState.Slide && _isCanSlide) home.OnDragSp(e);
        else if (home.State == MenuState.OnDrag && IsInDragging) AppBoxDragItem.Instance.UpdatePositionAsync(e);
    }

    public void OnEndDrag(PointerEvent e)
    {
        if (Home is not { } home) return;
        if (home.State == MenuState.Slide && _isCanSlide) home.OnEndDragSp(e);
        else if (home.State == MenuState.OnDrag)
        {
            if (IsInDragging)
            {
                if (e.IsCancelled) _dragIn = null;
                Drop();
                AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_toggle");
            }
            home.ChangeState(MenuState.Normal);
        }
    }

    /// <summary>The carried app goes where the finger is, and what lay there comes here. Outside every place it returns.</summary>
    void Drop()
    {
        IsInDragging = false;
        var item = AppBoxDragItem.Instance;
        int carried = item.AppId;
        item.Clear();
        item.Hide();
        AlphaShow();
        (var target, _dragIn) = (_dragIn.Live() ?? _parent, null);
        int former = target.AppId;
        target.SetApp(carried);
        if (target != _parent) SetApp(former, _parent.IsSlide);
        Home?.WriteSaveInfo();
    }

    public void DragIn(PageBox box) => _dragIn = box;

    public void DragOut() => _dragIn = null;

    /// <summary>It stays active, so that it hears the end of the drag.</summary>
    public void AlphaHide()
    {
        _image.Color = default;
        NamePlate.IsActive = _noticePointObj.IsActive = false;
    }

    public void AlphaShow()
    {
        _image.Color = Color.White;
        NamePlate.IsActive = true;
    }

    SceneObject NamePlate => Object.Child(0);
}
