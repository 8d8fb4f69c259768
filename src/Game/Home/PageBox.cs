namespace Kelvarin.Game;

/// <summary>A place for an icon. Its first child is the icon, which is hidden while the place is empty.</summary>
[Child<AppBox>(0)]
public partial class PageBox : Component, IPointerEnter, IPointerExit
{
    Image _anchor = null!;
    AppBox _appBox = null!;

    /// <summary>It lies on a page that slides, not in the dock.</summary>
    public bool IsSlide { get; private set; }

    /// <summary>0 while it is empty.</summary>
    public int AppId => _appBox.AppId;

    /// <summary>Also the place of an icon that is just being dragged is taken.</summary>
    public bool IsFree => AppId == 0 && !_appBox.IsInDragging;

    /// <summary>Right after it was made: under a window it wakes only when the home page is seen again.</summary>
    internal void Initialize(bool isSlide)
    {
        IsSlide = isSlide;
        _anchor = Get<Image>()!;
        _appBox = this.GetChildComponent<AppBox>(0)!;
        _appBox.Initialize(this);
    }

    public void SetApp(int appId) => _appBox.SetApp(appId, IsSlide);

    /// <summary>Shows where an icon can be dropped.</summary>
    public void ShowAnchor()
    {
        if (AppId == 0) _anchor.Color = Color.White;
    }

    public void HideAnchor() => _anchor.Color = Color.White with { A = 0 };

    public bool SetNotice(int appType, bool set) => _appBox.SetNotice(appType, set);

    public void RefreshTheme(int themeId) => _appBox.RefreshTheme(themeId);

    public void OnPointerEnter(PointerEvent e) => e.Dragged.Live()?.Get<AppBox>()?.DragIn(this);

    public void OnPointerExit(PointerEvent e) => e.Dragged.Live()?.Get<AppBox>()?.DragOut();
}
