using NetMsg.App;
using NetMsg.Hatch;

namespace Kelvarin.Game;

/// <summary>The egg app: lists the player's eggs, and identifies, analyses, hatches or sells the selected one.</summary>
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
        ClearRows();
    }

    void ClearRows()
    {
        LastSelectedEggItem = null;
        _identifyMessageBox.Live()?.Hide();
        _freeList.Recycle();
    }

    void RefreshCount()
    {
        _eggCountText.Text = string.Format(StrCfgs.EggCount, _eggs.Count, EggCfgs.GetAppLevelEggLimit(_appLevel));
        _noItemDisplay.IsActive = _eggs.Count == 0;
    }

    public EggCfg GetEggConfig(int cfgId) => EggCfgs[cfgId]!;

    public int GetSellPrice(EggInfo egg) => GetEggConfig(egg.CfgId).GetAppLevelSellGold(_appLevel);

    /// <summary>Puts the selected egg into the hatcher, closes the window and installs the egg's own app.</summary>
    public async void HatchEgg()
    {
        if (LastSelectedEggItem is not { EggInfo: var egg } row) return;
        var apps = Player.Current.AppSets;
        if (apps.GetAppNumByType(AppType.Hatch) + apps.GetAppNumByType(AppType.Breed) >= EggCfgs.GetAppLevelDragonLimit(_appLevel))
        {
            ShowIdentifyMessage(row.HatchBt, StrCfgs.InstallCeiling);
            return;
        }
        var cfg = Helper.getCfg<HatchCfg>(this);
        var reply = await Hatch.HatchEggReq(egg.EggId, cfg.SlotOpenTime, cfg.InitGrowthExp).While(this);
        if (reply.Result != HatchResult.Success)
        {
            ShowIdentifyMessage(row.HatchBt, reply.Result == HatchResult.Limit ? StrCfgs.InstallCeiling : StrCfgs.HatchError);
            return;
        }
        FrameStack.Close(this);
        var panel = InstallPanel.Instance;
        var kind = GetEggConfig(egg.CfgId);
        panel.ShowInstallAsync(kind.CurThemeAppIcon.LoadSprite(panel), kind.Name, (int)AppType.Hatch, new(egg.EggId, egg.CfgId));
    }

    public void SellEgg()
    {
        if (LastSelectedEggItem is not { EggInfo: var egg } row) return;
        Hatch.SellEggReq(egg.EggId, GetSellPrice(egg));
        AudioManager.Play(AudioChannelType.Foreground, "sound_coin");
        LastSelectedEggItem = null;
        _identifyMessageBox.Live()?.Hide();
        _freeList.Free(row);
        RefreshCount();
    }

    /// <summary>Identifies or analyses the selected egg, whichever is next for it.</summary>
    public void IdentifyEgg()
    {
        if (LastSelectedEggItem is not { } row) return;
        if (row.Type == EggStateType.Identify) Identify(row, row.EggInfo);
        else if (row.Type == EggStateType.Analysis) Analyze(row, row.EggInfo);
    }

    async void Identify(EggItem row, EggInfo egg)
    {
        int need = GetEggConfig(egg.CfgId).IdentifyGold;
        var reply = Player.Current.Gold < need ? new(0, [], IdentifyResult.NeedMoreGold) : await Hatch.IdentifyEggAsync(egg.EggId);
        if (reply.Result == IdentifyResult.Succ) Hatch.IdentifyEgg(egg.EggId, reply, need);
        if (!row.IsShowing(egg)) return;
        if (reply.Result == IdentifyResult.Succ) row.PlayIdentifyFrameAnimation();
        else if (reply.Result == IdentifyResult.NeedMoreGold) ShowIdentifyMessage(row.IdentifyBt, StrCfgs.BTMoneyLess);
    }

    async void Analyze(EggItem row, EggInfo egg)
    {
        int need = GetEggConfig(egg.CfgId).AnalyzeDiamond;
        bool isPaid = Player.Current.Diamond >= need && (await Hatch.AnalyzeEggAsync(egg.EggId)).Result == AnalyzeResult.Succ;
        if (isPaid) Hatch.Analyzed(egg.EggId, need);
        if (!row.IsShowing(egg)) return;
        if (isPaid) _analysisAnimation.DisPlay(row);
        else ShowIdentifyMessage(row.IdentifyBt, StrCfgs.BTDiamondLess);
    }

    /// <summary>Shows a short hint above a row's button.</summary>
    public void ShowIdentifyMessage(Component button, string text)
    {
        _identifyMessageBox = _identifyMessageBox.Live() ?? this.Instantiate<IdentifyMessageBox>(Object);
        _identifyMessageBox.ShowMessage(button.Object.Rect!, text, _identifyMsgShowTime);
    }
}
