namespace Kelvarin.Game;

/// <summary>
/// The phone's main screen: wallpaper, clock and pages of apps. It lies under all windows and stays as long as its scene.
/// </summary>
public partial class HomePage : AssetRepeaterWindow, IThemeElement, INotifierEventListener
{
    const float _crondInterval = 30;

    static readonly WorldLocal<HomePage?> _instance = new();

    [Stored] Image _homePageBg;
    [Stored] CharacterProxy _characterModel;
    [Stored] public FixedColumn FixedColumn;

    /// <summary>Holds a mark for each page that slides.</summary>
    [Stored] public SceneObject FlipMarks;

    /// <summary>Holds the pages that slide; the content of <see cref="Scroll"/>.</summary>
    [Stored] public Transform Grid;

    /// <summary>The dock and the first page.</summary>
    [Stored] public AppPage[] InitAppPages = [];

    /// <summary>Where an icon lies while it is dragged.</summary>
    [Stored] public Canvas ParentCanvas;
    [Stored] public ScrollView Scroll;
    [Stored] public Label TimeText;

    readonly TimerValueRef _crondTimerValueRef = new();
    Lazy<HomePageCfg> _homePageCfg = null!;

    /// <summary>Null outside the phone's scene.</summary>
    public static HomePage? Instance => _instance.Value.Live();

    /// <summary>Gets the taps on a wallpaper that can be played with.</summary>
    public IClickableBackaground? ClickableBackaground { get; set; }

    WallpaperCfg? CurrentWallpaper =>
        Player.Instance is { } player ? Helper.getCfg<WallpaperCfgs>(AssetRoot)[player.Wallpaper.WallpaperId] : null;

    public NotifierEventType AttentionEvents =>
        NotifierEventType.RefreshTheme | NotifierEventType.RefreshMusic | NotifierEventType.RefreshWallpaper;

    protected override void OnWake()
    {
        base.OnWake();
        _instance.Value = this;
        WindowManager.Prepare();
        // Back from wherever the last guide has led: it may not be due again, and calls would be refused for good.
        GuideManager.StopKeeping();
        _homePageCfg = Helper.lazyCfg<HomePageCfg>(AssetRoot);
        Notifier.NoticeChanged += SetNotice;
        ShowTime();
        this.AddTimer(_crondInterval, ShowTime, cycle: true, _crondTimerValueRef);
        // A preview shows the page without a player.
        if (Player.Instance is not null) CheckOnWake();
    }

    void ShowTime() => TimeText.Text = World.Clock.LocalNow.ToString("HH:mm");

    async void CheckOnWake()
    {
        await CheckWallpaper();
        if (IsDestroyed) return;
        CheckTheme();
        await AwaiterHelper.YieldCheck;
        if (IsDestroyed || Player.Instance is null) return;
        CheckMusic();
        CheckDragonBall();
    }

    async CoroutineTask CheckWallpaper()
    {
        int id = Player.Current.Wallpaper.WallpaperId;
        if (CurrentWallpaper is { } wallpaper) ChangeWallpaperOnly(wallpaper);
        _ = LoadPage();
        await AwaiterHelper.YieldCheck;
        // Another one may have been chosen meanwhile, which brought its own model.
        if (!IsDestroyed && Player.Instance?.Wallpaper.WallpaperId == id && CurrentWallpaper is { } same) ChangeWallpaperModel(same);
    }

    void CheckTheme()
    {
        if (Player.Instance is { Setting.ThemeId: > 0 and var theme }) RefreshTheme(theme);
    }

    void CheckMusic()
    {
        if (Player.Instance is not { } player) return;
        AudioManager.SetVolume(AudioChannelType.Background, player.Persistent.MusicVolume);
        if (player.Music.MusicId is > 0 and var music) PlayMusic(true, music);
    }

    static void CheckDragonBall()
    {
        if (!Player.Current.Dragons.HasFuseDragonBall) return;
        Player.Current.Dragons.HasFuseDragonBall = false;
        SimpleMsgBox.Instance.DisplayRwd(MsgBoxRwdType.EquipRwd, 1);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (PlayerPersistent.Current is { BaiWalk: true }) Object.GetInChildren<InteractablePanel>()?.ShowBaiLaoShi();
        Player.Instance?.AppSets.NoticeEnterHomePage();
    }

    protected override void OnDisable()
    {
        EndTouch();
        base.OnDisable();
    }

    public override void OnResume()
    {
        base.OnResume();
        // A page that was added meanwhile has had no room to be scrolled to.
        SnapToPage();
        if (!IsClickableWallpaper()) _characterModel.SetVisible(true);
        CheckTheme();
        CheckMusic();
    }

    public override void Hide()
    {
        base.Hide();
        _characterModel.SetVisible(false);
    }

    /// <summary>The back key has nowhere to go from here.</summary>
    public override void OnBackrack() { }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Notifier.NoticeChanged -= SetNotice;
        if (_instance.Value == this) _instance.Value = null;
        _pressTimer.Stop();
        _crondTimerValueRef.Stop();
    }

    public void DispatchEvent(NotifierEvent e)
    {
        switch (e)
        {
            case RefreshThemeEvent theme: RefreshTheme(theme.Theme); break;
            case RefreshMusic music: PlayMusic(true, music.MusicId); break;
            case RefreshWallpaper wallpaper: ChangeWallpaper(wallpaper.WallpaperId); break;
        }
    }

    public void RefreshTheme(int themeId)
    {
        if (Helper.getCfg<ThemeCfgs>(AssetRoot)[themeId] is not { } theme) return;
        TimeText.Font = theme.TimeFont.LoadFont(AssetRoot);
        // The bar belongs to the app that lies over the page.
        if (FrameStack.Top is null || FrameStack.Top == this) CanvasHelper.SetFixedLayerColor(theme.SystemBarColor);
        foreach (var page in _pages)
            foreach (var box in page.Boxs) box.RefreshTheme(themeId);
    }

    public void ChangeWallpaper(int wallpaperId)
    {
        if (Helper.getCfg<WallpaperCfgs>(AssetRoot)[wallpaperId] is { } wallpaper) ChangeWallpaper(wallpaper);
    }

    public void ChangeWallpaper(WallpaperCfg wallpaper)
    {
        ChangeWallpaperOnly(wallpaper);
        ChangeWallpaperModel(wallpaper);
    }

    void ChangeWallpaperOnly(WallpaperCfg wallpaper)
    {
        _homePageBg.Object.IsActive = true;
        if (_homePageBg.Get<WallpaperLayers>() is { } layers) layers.Show(wallpaper.Background);
        else _homePageBg.Sprite = wallpaper.Background.LoadSprite(AssetRoot);
        foreach (var spot in _homePageBg.Object.GetAllInChildren<WallpaperSpot>()) spot.Refresh(wallpaper);
    }

    void ChangeWallpaperModel(WallpaperCfg wallpaper)
    {
        _characterModel.ShowModel(wallpaper.CharacterModel);
        if (wallpaper.Clickable) Object.GetInChildren<InteractablePanel>()?.ChangeClickEffect(wallpaper.ClickEffect);
    }

    public bool IsClickableWallpaper() => CurrentWallpaper is { Clickable: true };

    /// <summary>A tap beside the icons.</summary>
    public void OnPointerClick(PointerEvent e)
    {
        if (IsClickableWallpaper()) ClickableBackaground?.OnClick(e);
    }

    public void PlayMusic(bool play, int musicId) => PlayMusic(play, play ? Helper.getCfg<MusicCfgs>(AssetRoot)[musicId]?.Music ?? "" : "");

    /// <summary>Without end, until another track or a stop.</summary>
    public void PlayMusic(bool play, string musicName)
    {
        if (!play) AudioManager.Stop(AudioChannelType.Background);
        else if (musicName != "") AudioManager.PlayNoWait(AudioChannelType.Background, musicName, true);
    }

    public void SetMusicVolume(float volume)
    {
        Player.Current.Persistent.MusicVolume = volume;
        AudioManager.SetVolume(AudioChannelType.Background, volume);
    }
}
