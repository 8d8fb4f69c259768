using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>The app store: installs the phone's other apps and brings them to their next level.</summary>
[WindowOf(AppType.AppStore)]
public partial class AppStoreManager : AppWindow
{
    static readonly WorldLocal<AppStoreManager?> _instance = new();

    /// <summary>Visible while their page is shown.</summary>
    [Stored] public SceneObject DetailFrontGo, CommentsFrontGo;
    [Stored] public AppStoreList AppStoreList;
    [Stored] public AppStoreDetails Detail;
    [Stored] public AppComments Comments;
    [Stored] public Button RetureButton;
    [Stored] public TabBar TabBar;

    /// <summary>Cached ratings, including the player's own. The next window requests them again.</summary>
    readonly Dictionary<AppType, AppCommodityInfo> _commodityInfos = [];

    public static AppStoreManager? Instance => _instance.Value.Live();

    public AppStoreElement? LastSelected { get; private set; }

    public AppStoreCfgs AppStoreCfg => Helper.getCfg<AppStoreCfgs>(this);
    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);

    protected override Button BackButton => RetureButton;
    protected override Color BarColor => AppStoreCfg.FixedLayerColor;

    public override void Initialize()
    {
        _instance.Value = this;
        AppStoreList.Initialize();
        TabBar.RefreshDefault();
    }

    public override void OnRefresh(App app) => AppStoreList.Refresh();

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (_instance.Value == this) _instance.Value = null;
    }

    public void OnAppSelected(AppStoreElement element)
    {
        LastSelected = element;
        if (Detail.IsVisible) Detail.Refresh();
        if (Comments.IsVisible) Comments.Refresh();
    }

    public async CoroutineTask<AppCommodityInfo> GetCommodityInfo(AppType appType)
    {
        if (!_commodityInfos.TryGetValue(appType, out var info))
            _commodityInfos[appType] = info = (await Gate.SendAsync(new GetCommodityInfoQ((int)appType))).Commodity;
        return info;
    }

    /// <summary>Adds the player's rating to the cached totals.</summary>
    public AppCommodityInfo ModifyCommodityInfo(AppType appType, int star)
    {
        var info = _commodityInfos[appType];
        info.Number++;
        info.Star += star;
        return info;
    }

    /// <summary>The install button: takes the price and leaves the rest to the popup.</summary>
    public void InstallApp()
    {
        if (LastSelected is not { AppCfg: { } app } selected) return;
        var player = Player.Current;
        if (selected.Cfg.NextStep(player.AppSets.GetAppLevelByCfgId(app.Id)) is not { Gold: var price }) return;
        if (!player.CheckDeductGold(price))
        {
            SimpleMsgBox.Instance.DisplayCaution(StrCfgs.InstallNeedMoreGold);
            return;
        }
        FrameStack.Backrack();
        var panel = InstallPanel.Instance;
        panel.ShowAsync(app.CurThemeAppIcon.LoadSprite(panel), app.Name, app.Id, extra: null, price);
    }

    public AppCfg? GetAppCfg(int cfgId) => Helper.getCfg<AppCfgs>(this)[cfgId];

    public Sprite GetAppSprite(string icon) => icon.LoadSprite(this);

    public Sprite GetHeadSprite(int headId) => HeadSprites.Head(headId, this);
    public Sprite GetHeadFrameSprite(int frameId) => HeadSprites.Frame(frameId, this);
}
