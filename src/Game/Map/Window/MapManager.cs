using NetMsg.App;
using NetMsg.Dragon;
using NetMsg.Map;
using Script.AOT.Jsons;

namespace Kelvarin.Game;

/// <summary>
/// The window of the scene "map": searches for monsters, opens fights, and shows the daily quest and the fighters. The map itself is the
/// page behind <see cref="Bridge"/>.
/// </summary>
public sealed partial class MapManager : AssetRepeaterWindow, IMessageListener, INotifierEventListener
{
    const float FullBattery = 100;

    static readonly WorldLocal<MapManager?> _instance = new();

    readonly TimerValueRef _questTimerValueRef = new();
    readonly FighterShowItem[] _fighterItems = new FighterShowItem[3];

    [Stored] public TopTitleAreaPanel TopTitleArea;
    [Stored] public MapRoamPanel MapRoamPanel;
    [Stored] public MesssagePanel MesssagePanel;
    [Stored] Button _locateBtn, _showDragons;
    [Stored, Sound] string _music = "", _searchSound = "";

    /// <summary>The button of the daily quest: its text, and the time until the next one.</summary>
    [Stored, Child<Label>(0), Child<Label>(1, 0)] Button _dailyQuest;

    /// <summary>The search button, and the battery with its price.</summary>
    [Stored, Child<Button>(0), Child<Image>(1, 0), Child<Label>(1, 2)] Transform _search;

    /// <summary>Asks for the guide of the first search.</summary>
    [Stored] SceneObject _searchGuide;
    [Stored] SceneObject _fightParent;
    [Stored] FighterSelectPanel _selectPanel;

    /// <summary>The hint that covers the map until it is closed.</summary>
    [Stored, Child<Button>(0)] SceneObject _mind;

    Button _searchBtn = null!;
    Image _batteryFront = null!;

    /// <summary>The open map; null elsewhere.</summary>
    public static MapManager? Instance => _instance.Value.Live();

    public MapBridge Bridge { get; private set; } = null!;
    public FighterSelectPanel FighterSelectPanel => _selectPanel;

    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Map;
    public NotifierEventType AttentionEvents => NotifierEventType.UpdateStamina;

    public StringCfg StrCfg => Helper.getCfg<StringCfg>(AssetRoot);
    public MapCfg MapCfg => Helper.getCfg<MapCfg>(AssetRoot);
    public DragonCfgs DragonCfgs => Helper.getCfg<DragonCfgs>(AssetRoot);
    public MonsterCfgs MonsterCfgs => Helper.getCfg<MonsterCfgs>(AssetRoot);

    static Map Map => Player.Current.Map;

    /// <summary>The level of the map's app.</summary>
    public static int AppLevel => Player.Current.AppSets.GetAppLevelByCfgId((int)AppType.Map);

    protected override void OnCreate()
    {
        Bridge = Object.Require<MapBridge>();
        _searchBtn = _search.Object.Child(0).Get<Button>()!;
        _batteryFront = _search.Object.Child(1).Child(0).Get<Image>()!;
        _mind.Child(0).Get<Button>()!.Clicked.Add(() => _mind.IsActive = false);
        _dailyQuest.Clicked.Add(OnQuestClick);
        _locateBtn.Clicked.Add(ReqResetFocus);
        _showDragons.Clicked.Add(() => MesssagePanel.DisplayDragons());
        _searchBtn.Clicked.Add(ReqSearch);
    }

    protected override void OnWake()
    {
        base.OnWake();
        _instance.Value = this;
        _mind.IsActive = true;
        _search.Object.Child(1).Child(2).Get<Label>()!.Text = $"{StrCfg.SubSign}{MapCfg.SearchPrice}";
        if (Player.Instance is null) return;
        AudioManager.PlayNoWait(AudioChannelType.Background, _music, isLoop: true);
        for (int i = 0; i < _fighterItems.Length; i++)
        {
            _fighterItems[i] = this.Instantiate<FighterShowItem>(_fightParent);
            _fighterItems[i].Initialize(this, i);
            _fighterItems[i].Refresh();
        }
    }

    protected override void OnFirstFrame()
    {
        if (Player.Instance is null) return;
        TopTitleArea.DisplayTitle(StrCfg.MapTitleMain);
        RefreshDailyQuest();
        RefreshBatteryPower();
        _searchGuide.IsActive = Player.Current.Stamina >= MapCfg.SearchPrice;
        if (Map.Info!.RoamTimeStamp != 0) MapRoamPanel.ShowRoamingTimer(Map.Info.RoamTimeStamp);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _questTimerValueRef.Stop();
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable message)
    {
        if (message is not GetDiaryQuestP) return;
        RefreshDailyQuest();
        MesssagePanel.RefreshQuestBox();
    }

    public void DispatchEvent(NotifierEvent e) => RefreshBatteryPower();

    protected override void OnFrame() => Logic.Location.Device.Walk(this, World.Clock.UnscaledDelta);

    public override void OnBackrack()
    {
        base.OnBackrack();
        LoadScene.Load(LoadScene.MainScene);
    }

    /// <summary>Spends stamina and places new monsters around the player.</summary>
    async void ReqSearch()
    {
        if (!CheckLocationPermission()) return;
        _searchBtn.Interactable = false;
        var origin = await Logic.Location.GetLngLat().While(this);
        if (Player.Instance is null) return;
        if (Player.Current.CheckDeductStamina(MapCfg.SearchPrice)) Search(origin);
        else MesssagePanel.DisplayPowerShortage();
        _searchBtn.Interactable = true;
    }

    void Search(LngLat origin)
    {
        AudioManager.PlayNoWait(AudioChannelType.Foreground, _searchSound);
        ShowMonsters(MapSearch.Around(origin, MapCfg.GetSearchInfo(AppLevel), MonsterCfgs, World.Random));
    }

    /// <summary>Puts the monsters of a search on the map, in place of the former ones.</summary>
    public void ShowMonsters(List<TargetInfo> targets)
    {
        Map.SearchReq(targets);
        Bridge.SetMonsters();
    }

    /// <summary>Opens the fight with a monster of the map. It may ask first, or for a fighter.</summary>
    public void BeginFight(int monsterId)
    {
        if (Map.Info!.Targets.Find(target => target.Id == monsterId) is not { } found) return;
        if (Map.GetFighter((int)FighterPos.Centre) is null)
        {
            _selectPanel.Display((int)FighterPos.Centre);
            return;
        }
        if (Map.Info.TripTarget is { } trip && trip != found) MesssagePanel.DisplayTripLost(trip.Id, () => CheckEggsAndFight(found));
        else CheckEggsAndFight(found);
    }

    async void CheckEggsAndFight(TargetInfo target)
    {
        if (target.Reward == TargetReward.Egg && !await Player.Current.Hatch.HasRoomForAsync(1).While(this))
            MesssagePanel.DisplayEggFull(Fight);
        else Fight();

        void Fight()
        {
            Hide();
            Map.BeginFight(target.Id);
        }
    }

    public void CancelRoaming()
    {
        Map.CancelRoamReq();
        Bridge.CancelRoam();
    }

    /// <inheritdoc cref="Map.ConfirmRoam"/>
    public void ConfirmedRoaming(int monsterId, int endTime, int distance)
    {
        Map.ConfirmRoam(monsterId, endTime, distance);
        Bridge.ModifyRoam(monsterId);
    }

    async void OnQuestClick()
    {
        var state = await Map.GetQuestStateAsync().While(this);
        if (state == DailyQuestState.UnCompleted) MesssagePanel.DisplayQuestBox();
        if (state != DailyQuestState.Completed) return;
        MesssagePanel.DisplayRwdBox();
        RefreshDailyQuest();
    }

    async void ReqResetFocus() => Bridge.ReqResetFocus(await Logic.Location.GetLngLat().While(this));

    async void RefreshDailyQuest()
    {
        var quest = await Map.GetQuestAsync().While(this.BeginRefresh());
        var state = quest.GetState();
        _dailyQuest.Object.Get<Image>()!.Sprite = MapCfg.QuestIcon[(int)state].LoadSprite(AssetRoot);
        string progress = state == DailyQuestState.UnCompleted ? $" {quest.Beaten}/{quest.Dragons.Count}" : "";
        _dailyQuest.GetChildComponent<Label>(0)!.Text = MapCfg.QuestDesc[(int)state] + progress;
        bool isRewarded = state == DailyQuestState.Rewarded;
        _dailyQuest.Object.Child(1).IsActive = isRewarded;
        _dailyQuest.Interactable = !isRewarded;
        _questTimerValueRef.Stop();
        if (!isRewarded) return;
        ShowQuestCoolDown();
        this.AddTimer(1, ShowQuestCoolDown, cycle: true, valueRef: _questTimerValueRef);
    }

    /// <summary>Shows the time until the server's next day.</summary>
    void ShowQuestCoolDown()
    {
        var now = TimerManager.GetDateTime(Gate.ServerTime);
        var left = now.Date.AddDays(1) - now;
        if (left > TimeSpan.Zero) _dailyQuest.Object.Child(1).Child(0).Get<Label>()!.Text = left.ToString(@"hh\:mm");
    }

    void RefreshBatteryPower()
    {
        // A kicked player is gone while the map still stands.
        if (Player.Instance is { } player) _batteryFront.FillAmount = Math.Min(player.Stamina / FullBattery, 1);
    }

    public void RefreshFighter(int slot)
    {
        _fighterItems[slot].Refresh();
        Bridge.ShowTraveller();
    }

    /// <summary>Tells the player if the position may not be read.</summary>
    public bool CheckLocationPermission()
    {
        AppPermissionType[] needed = [AppPermissionType.CoarseLocation, AppPermissionType.FineLocation];
        if (Array.TrueForAll(needed, type => ReqPermission.IsHavePermission(ReqPermission.GetPermissionName(type)))) return true;
        MesssagePanel.DisplayMissLocation();
        return false;
    }

    public Sprite GetDragonAttrIcon(DragonAttribute attribute) =>
        Helper.getCfg<DragonShareCfg>(AssetRoot).Propertys[(int)attribute].LoadSprite(AssetRoot);

    public Sprite GetDragonBodyImage(int dragonCfgId) => DragonCfgs[dragonCfgId]!.Image.LoadSprite(AssetRoot);
    public Sprite GetMonsterDragonMapImage(int monsterId) => MonsterCfgs[monsterId]!.Icon.LoadSprite(AssetRoot);

    public void ReqMoveCamera(float x, float y) => Bridge.ReqMoveView(x, y);
    public void ReqClick(Vector2 point) => Bridge.OnClick(point);
}
