namespace Kelvarin.Game;

/// <summary>Receives the taps between the home page's icons.</summary>
public interface IClickableBackaground
{
    void OnClick(PointerEvent e);
}

/// <summary>Routes taps on a clickable wallpaper to the effects of the things drawn on it, and runs the teacher's walk.</summary>
public partial class InteractablePanel : AssetNodeWidget, IClickableBackaground
{
    /// <summary>Taps on the shop door for each speech bubble.</summary>
    const int _buySpecClickTimes = 3;

    [Stored] RectTransform _neonLogoArea, _batteryArea, _duelArea, _storeArea, _kelvarinArea, _setArea;
    [Stored] RectTransform _breedArea, _chatArea, _paraArea, _buyArea, _wallArea;

    NeonLogoInteraction? _neonLogoInteraction;
    BatteryInteraction? _batteryInteraction;
    DuelInteraction? _duelInteraction;
    CommonDoorInteraction? _storeInteraction, _kelvarinInteraction, _setInteraction, _chatInteraction, _paraInteraction;
    BreedInteraction? _breedInteraction;
    BuyInteraction? _buyInteraction;
    BaiWalkAnim? _baiWalkAnim;
    WallPaperInteraction? _wallPaperInteraction;

    /// <summary>Where areas overlap, the earlier one wins. The shop door is last.</summary>
    List<(RectTransform Area, Action Action)> _clicks = [];
    int _buyClickCount;
    Lazy<HomePageCfg> _homePageCfg = null!;

    protected override void OnCreate() => _clicks =
    [
        (_neonLogoArea, ShowNeonLogoEffect),
        (_batteryArea, ShowBatteryEffect),
        (_duelArea, ShowDuelEffect),
        (_storeArea, ShowStoreEffect),
        (_kelvarinArea, ShowKelvarinEffect),
        (_setArea, ShowSetEffect),
        (_breedArea, ShowBreedEffect),
        (_chatArea, ShowChatEffect),
        (_paraArea, ShowParallelWorldEffect),
        (_wallArea, ShowWallPaperEffect),
        (_buyArea, ShowBuyEffect),
    ];

    protected override async void OnWake()
    {
        _homePageCfg = Helper.lazyCfg<HomePageCfg>(AssetRoot);
        await this.Delay(0.1f);
        HomePage.Instance?.ClickableBackaground = this;
    }

    protected override void OnEnable()
    {
        if (PlayerPersistent.Current is { BaiWalk: true }) _clicks[^1] = (_buyArea, ShowBaiWalkAnim);
    }

    public void OnClick(PointerEvent e)
    {
        foreach (var (area, action) in _clicks)
        {
            if (!area.Object.IsActiveInTree || !area.ContainsScreenPoint(e.Position)) continue;
            action();
            return;
        }
    }

    /// <summary>A wallpaper has either the battery or the neon sign.</summary>
    public void ChangeClickEffect(ClickEffect effect)
    {
        _batteryArea.Object.IsActive = effect == ClickEffect.Default;
        _neonLogoArea.Object.IsActive = effect == ClickEffect.NeonLogo;
    }

    public void ShowNeonLogoEffect() =>
        (_neonLogoInteraction ??= this.Instantiate<NeonLogoInteraction>(_neonLogoArea.Object).Initialize()).Show();

    public void ShowBatteryEffect() =>
        (_batteryInteraction ??= this.Instantiate<BatteryInteraction>(_batteryArea.Object).Initialize()).Show();

    public void ShowDuelEffect() => (_duelInteraction ??= this.Instantiate<DuelInteraction>(_duelArea.Object).Initialize()).Show();

    public void ShowBreedEffect() => (_breedInteraction ??= this.Instantiate<BreedInteraction>(_breedArea.Object).Initialize()).Show();

    public void ShowWallPaperEffect() =>
        (_wallPaperInteraction ??= this.Instantiate<WallPaperInteraction>(_wallArea.Object).Initialize()).Show();

    public void ShowStoreEffect() => (_storeInteraction ??= CreateDoor(_homePageCfg.Value.StoreInteraction, _storeArea)).Show();

    public void ShowKelvarinEffect() => (_kelvarinInteraction ??= CreateDoor(_homePageCfg.Value.KelvarinInteraction, _kelvarinArea)).Show();

    public void ShowSetEffect() => (_setInteraction ??= CreateDoor(_homePageCfg.Value.SetInteraction, _setArea)).Show();

    public void ShowChatEffect() => (_chatInteraction ??= CreateDoor(_homePageCfg.Value.ChatInteraction, _chatArea)).Show();

    public void ShowParallelWorldEffect() =>
        (_paraInteraction ??= CreateDoor(_homePageCfg.Value.ParallelWorldInteraction, _paraArea)).Show();

    CommonDoorInteraction CreateDoor(string template, RectTransform area) =>
        template.LoadGameObject(AssetRoot).Copy(area.Object).Get<CommonDoorInteraction>()!.Initialize();

    /// <summary>Flashes the shop door. Every third time the shopkeeper answers, unless the teacher is on her way.</summary>
    public void ShowBuyEffect()
    {
        _buyInteraction ??= this.Instantiate<BuyInteraction>(_buyArea.Object).Initialize();
        _buyInteraction.ShowFlash();
        if (_baiWalkAnim is not null)
        {
            _baiWalkAnim.Object.MoveToFront();
            return;
        }
        if (++_buyClickCount < _buySpecClickTimes) return;
        _buyClickCount = 0;
        _buyInteraction.ShowBubble();
    }

    /// <summary>Brings the teacher in if she isn't there yet, and flashes the door that she is heading for.</summary>
    public void ShowBaiLaoShi()
    {
        if (_baiWalkAnim is null) ShowBaiWalkAnim();
        ShowBuyEffect();
    }

    /// <summary>Walks the teacher one step towards the shop door.</summary>
    public void ShowBaiWalkAnim() =>
        (_baiWalkAnim ??= this.Instantiate<BaiWalkAnim>(_buyArea.Object).Initialize(CompleteWalk)).PlayWalkAnim();

    async void CompleteWalk()
    {
        // The scene outlives the player when the connection is lost.
        if (Player.Instance is not { } player) return;
        var missions = Helper.getCfg<WishMissionCfgs>(AssetRoot);
        int index = Helper.getCfg<ChatCfg>(AssetRoot).StartBaiWalkTask;
        var mission = missions[index]!;
        bool isRewarded = await player.WishMission.CompleteWishMission(index, mission);
        PlayerPersistent.Current?.BaiWalk = false;
        if (IsDestroyed) return;

        _clicks[^1] = (_buyArea, ShowBuyEffect);
        // A replayed story starts the walk again, from the beginning.
        _baiWalkAnim?.Object.Destroy();
        _baiWalkAnim = null;
        if (isRewarded) await TaskReminder.Instance.ShowMessage(missions.CompleteTaskTopTip, missions.CompleteTaskBotTip, mission);
        HomePage.Instance?.InitAppPages[1].Object.IsActive = true;
    }
}
