using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>The system upgrade app: spends data experience on the phone's next level.</summary>
[WindowOf(AppType.Upgrade, IsQuick = true)]
public partial class UpgradeManager : AppWindow
{
    static readonly WorldLocal<UpgradeManager?> _instance = new();

    [Stored] public UpgradeAnimation UpgradeAnimation;
    [Stored] public UpgradeTree UpgradeTree;
    [Stored] Button _retureButton;

    /// <summary>The window, or <c>null</c> while it doesn't exist.</summary>
    public static UpgradeManager? Instance => _instance.Value.Live();

    public UpgradeCfg UpgradeCfg => Helper.getCfg<UpgradeCfg>(this);
    public StringCfg StrCfg => Helper.getCfg<StringCfg>(this);

    public int Level => Player.Current.AppSets.SystemLevel;

    /// <summary>What the next level costs and brings; <c>null</c> at the top level.</summary>
    public UpgradeLvlCfg? NextStep => UpgradeCfg[Level];

    /// <summary>The level that the next upgrade reaches; at the top level, that one.</summary>
    public int NextLevel => NextStep is null ? Level : Level + 1;

    public override bool IsIdle => false;

    protected override Button BackButton => _retureButton;

    public override void Initialize()
    {
        _instance.Value = this;
        UpgradeAnimation.Initialize();
    }

    public override void OnRefresh(App app) => UpgradeAnimation.Complete();
}
