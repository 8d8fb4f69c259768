namespace Kelvarin.Game;

/// <summary>The strip with all apps of the store.</summary>
public partial class AppStoreList : RadioGroup
{
    const float _scrollTime = 0.3f;

    [Stored] ScrollView _scrollRect;
    [Stored] Transform _appGrid;

    public void Initialize()
    {
        foreach (var offer in AppStoreManager.Instance!.AppStoreCfg.Table)
            this.Instantiate<AppStoreElement>(_appGrid.Object).Initialize(offer.Id);
        Refresh();
    }

    /// <summary>After a call, the store still shows the app that the player was looking at.</summary>
    protected override void OnEnable()
    {
        base.OnEnable();
        if (AppStoreManager.Instance?.LastSelected is { } shown) NotifySelected(shown);
    }

    /// <summary>Begins with the first app.</summary>
    public void Refresh()
    {
        if (_appGrid.Object.ChildCount > 0) NotifySelected(_appGrid.GetChildComponent<AppStoreElement>(0)!);
    }

    public override void NotifySelected(IRadioItemable item)
    {
        base.NotifySelected(item);
        var element = (AppStoreElement)item;
        int last = _appGrid.Object.ChildCount - 1;
        _scrollRect.KillTweens();
        _scrollRect.ScrollXTo(last > 0 ? element.Object.SiblingIndex / (float)last : 0, _scrollTime);
        AppStoreManager.Instance?.OnAppSelected(element);
    }
}

/// <summary>One app in the strip; its own picture is the icon.</summary>
public partial class AppStoreElement : SelectableRadioItem, IAssetNode
{
    const float _scaleValue = 1.2f;

    IAssetRoot? _root;

    public AppStoreCfg Cfg { get; private set; } = new();
    public AppCfg? AppCfg { get; private set; }

    public IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);

    /// <param name="id">Its row in the store's table.</param>
    public void Initialize(int id)
    {
        var store = AppStoreManager.Instance!;
        Cfg = store.AppStoreCfg[id]!;
        AppCfg = store.GetAppCfg(Cfg.AppCfgId);
        Object.Name = $"Offer{Cfg.AppCfgId}";
        Refresh();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Refresh();
    }

    /// <summary>Reloads the icon, since the theme may have changed.</summary>
    public void Refresh() =>
        Get<Image>()!.Sprite = AppCfg is { } app ? AppStoreManager.Instance!.GetAppSprite(app.CurThemeAppIcon) : null;

    public override void OnSelected() => Transform.LocalScale = new Vector3(_scaleValue);
    public override void OnUnSelected() => Transform.LocalScale = Vector3.One;
}
