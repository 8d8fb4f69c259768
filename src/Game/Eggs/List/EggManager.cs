using NetMsg.App;
using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>The egg app: lists the player's eggs, and identifies, analyses, hatches or sells them.</summary>
[WindowOf(AppType.Egg)]
public partial class EggManager : AppWindow
{
    const float _identifyMsgShowTime = 1;

    static readonly WorldLocal<EggManager?> _instance = new();

    [Stored] AnalysisAnimation _analysisAnimation;
    [Stored] Label _eggCountText;
    [Stored] SceneObject _eggScrollGrid, _noItemDisplay;
    [Stored] Button _retureButton;

    FreeUsedList<EggItem> _freeList = null!;
    IdentifyMessageBox? _identifyMessageBox;
    OrderedDictionary<int, EggInfo> _eggs = [];
    int _appLevel = App.DefaultLevel;

    /// <summary>The egg that was selected when a call or another screen covered the list. Its row is selected again afterwards.</summary>
    EggInfo? _coveredSelection;

    /// <summary>Null while the window doesn't exist.</summary>
    public static EggManager? Instance => _instance.Value.Live();

    /// <summary>The row that shows its buttons; null if there is none.</summary>
    public EggItem? LastSelectedEggItem { get; set; }

    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);
    public MoneyCfg MoneyCfg => Helper.getCfg<MoneyCfg>(this);
    EggCfgs EggCfgs => Helper.getCfg<EggCfgs>(this);
    static Hatch Hatch => Player.Current.Hatch;

    protected override Button BackButton => _retureButton;

    public override void Initialize()
    {
        _instance.Value = this;
        _freeList = this.CreatePool<EggItem>(item => item.Initialize(this));
    }

    public override async CoroutineTask CheckSynchronized(App app) => _eggs = await Hatch.GetEggsAsync();

    public override void OnRefresh(App app)
    {
        _appLevel = app.Level;
        ClearRows();
        foreach (var egg in _eggs.Values) _freeList.Alloc(_eggScrollGrid).Display(egg);
        if (_coveredSelection is not null) RowOf(_coveredSelection)?.Choose();
        RefreshCount();
    }

    public override void OnResume()
    {
        base.OnResume();
        if (Player.Current.AppSets.GetAppByCfgId((int)AppType.Egg) is { } app) OnRefresh(app);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _coveredSelection = IsInFrameStack ? LastSelectedEggItem?.EggInfo : null;
        ClearRows();
    }

    void ClearRows()
    {
        LastSelectedEggItem = null;
        _identifyMessageBox.Live()?.Hide();
        _freeList.Recycle();
    }

    /// <summary>Null while the list isn't visible.</summary>
    EggItem? RowOf(EggInfo egg) => _freeList.Used.FirstOrDefault(row => row.EggInfo == egg);

    void RefreshCount()
    {
        _eggCountText.Text = string.Format(StrCfgs.EggCount, _eggs.Count, EggCfgs.GetAppLevelEggLimit(_appLevel));
        _noItemDisplay.IsActive = _eggs.Count == 0;
    }

    public EggCfg GetEggConfig(int cfgId) => EggCfgs[cfgId]!;

    public int GetSellPrice(EggInfo egg) => GetEggConfig(egg.CfgId).GetAppLevelSellGold(_appLevel);

    /// <summary>Puts the egg into the hatcher, closes the window and installs the egg's own app.</summary>
    public async void HatchEgg(EggInfo egg)
    {
        var apps = Player.Current.AppSets;
        if (apps.GetAppNumByType(AppType.Hatch) + apps.GetAppNumByType(AppType.Breed) >= EggCfgs.GetAppLevelDragonLimit(_appLevel))
        {
            ShowIdentifyMessage(RowOf(egg)?.HatchBt, StrCfgs.InstallCeiling);
            return;
        }
        var cfg = Helper.getCfg<HatchCfg>(this);
        var reply = await Hatch.HatchEggReq(egg.EggId, cfg.SlotOpenTime, cfg.InitGrowthExp).While(this);
        if (reply.Result != HatchResult.Success)
        {
            string reason = reply.Result == HatchResult.Limit ? StrCfgs.InstallCeiling : StrCfgs.HatchError;
            ShowIdentifyMessage(RowOf(egg)?.HatchBt, reason);
            return;
        }
        FrameStack.Close(this);
        var panel = InstallPanel.Instance;
        var kind = GetEggConfig(egg.CfgId);
        panel.ShowInstallAsync(kind.CurThemeAppIcon.LoadSprite(panel), kind.Name, (int)AppType.Hatch, new(egg.EggId, egg.CfgId));
    }

    public void SellEgg(EggInfo egg)
    {
        Hatch.SellEggReq(egg.EggId, GetSellPrice(egg));
        AudioManager.Play(AudioChannelType.Foreground, "sound_coin");
        LastSelectedEggItem = null;
        _identifyMessageBox.Live()?.Hide();
        if (RowOf(egg) is { } row) _freeList.Free(row);
        RefreshCount();
    }

    /// <summary>Identifies or analyses the egg, whichever is next for it.</summary>
    public void IdentifyEgg(EggInfo egg)
    {
        if (egg.CfgId == EggCfgs.UndefinedCfgId) Identify(egg);
        else if (!egg.Analyzed) Analyze(egg);
    }

    async void Identify(EggInfo egg)
    {
        int need = GetEggConfig(egg.CfgId).IdentifyGold;
        var reply = Player.Current.Gold < need ? new(0, [], IdentifyResult.NeedMoreGold) : await Hatch.IdentifyEggAsync(egg.EggId);
        if (reply.Result == IdentifyResult.Succ)
        {
            Hatch.IdentifyEgg(egg.EggId, reply, need);
            RowOf(egg)?.PlayIdentifyFrameAnimation();
        }
        else if (reply.Result == IdentifyResult.NeedMoreGold) ShowIdentifyMessage(RowOf(egg)?.IdentifyBt, StrCfgs.BTMoneyLess);
    }

    async void Analyze(EggInfo egg)
    {
        int need = GetEggConfig(egg.CfgId).AnalyzeDiamond;
        if (Player.Current.Diamond < need || (await Hatch.AnalyzeEggAsync(egg.EggId)).Result != AnalyzeResult.Succ)
        {
            ShowIdentifyMessage(RowOf(egg)?.IdentifyBt, StrCfgs.BTDiamondLess);
            return;
        }
        Hatch.Analyzed(egg.EggId, need);
        if (RowOf(egg) is not { } row) return;
        await _analysisAnimation.DisPlay(row);
        RowOf(egg)?.OnAnalysisAnimationStop();
    }

    /// <summary>Shows a short hint above a row's button.</summary>
    /// <param name="button">Null if the list isn't visible, as after a call that was answered. The hint is a tip at the top then.</param>
    public void ShowIdentifyMessage(Component? button, string text)
    {
        if (button is null)
        {
            FlyTip.Refuse(text);
            return;
        }
        _identifyMessageBox = _identifyMessageBox.Live() ?? this.Instantiate<IdentifyMessageBox>(Object);
        _identifyMessageBox.ShowMessage(button.Object.Rect!, text, _identifyMsgShowTime);
    }
}
