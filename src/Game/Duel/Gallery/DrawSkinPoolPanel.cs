namespace Kelvarin.Game;

/// <summary>Previews the skin pools. Leaving it on a pool that the app's level allows makes that the pool to draw from.</summary>
public sealed partial class DrawSkinPoolPanel : Frame
{
    [Stored] DropDown _dropdown;

    /// <summary>Shown while the pool on view is the current one.</summary>
    [Stored] SceneObject _inUseMark;
    [Stored] Label _upperDesc, _lowerDesc;
    [Stored] ListView _loopList;
    [Stored] GalleryPanel _galleryPanel;

    static DuelManager Manager => DuelManager.Current;

    SkinPool CurSkinPool => Manager.DuelCfg.SkinPools[_dropdown.Value];

    bool IsAllowed => Player.Current.Card.AppLevel >= CurSkinPool.LvlLimit;

    protected override void OnWake()
    {
        _dropdown.SetOptions(Manager.DuelCfg.SkinPools.Select(pool => pool.PoolName));
        _dropdown.ValueChanged.Add(ShowSkinPool);
        _loopList.Begin<SkinPoolRowItem>(0, FillRow, row => row.Initialize());
    }

    public override async void Show()
    {
        base.Show();
        Manager.SetTitleText(Manager.StrCfg.DuelSkinPool);
        ShowSkinPool(await Player.Current.Card.GetCurrentSkinPool().While(this));
    }

    public async void ShowSkinPool(int poolIndex)
    {
        _dropdown.SetWithoutNotify(poolIndex);
        int current = await Player.Current.Card.GetCurrentSkinPool().While(this.BeginRefresh());
        var (cfg, pool) = (Manager.DuelCfg, CurSkinPool);
        _inUseMark.IsActive = poolIndex == current;
        FlyTip.Show(IsAllowed ? string.Format(cfg.SkinPoolEquipHint, pool.PoolName) : cfg.SkinPoolPreviewHint);
        (_upperDesc.Text, _lowerDesc.Text) = (pool.UpperDesc, pool.LowerDesc);
        _loopList.SetCount(SkinPoolRowItem.RowsFor(pool.Skins.Length));
        _loopList.Refresh();
    }

    void FillRow(SkinPoolRowItem row, int index)
    {
        for (int slot = 0; row.Item(slot) is { } face; slot++)
        {
            int skinId = CurSkinPool.Skins.ElementAtOrDefault(index * SkinPoolRowItem.Capacity + slot);
            if (skinId == 0) face.Hide();
            else face.DisplaySkin(skinId);
        }
    }

    public override void Hide()
    {
        bool wasVisible = IsVisible;
        base.Hide();
        if (wasVisible && IsAllowed && Player.Current.Card.SwithSkinPool(_dropdown.Value)) _galleryPanel.RefreshDrawSkin();
    }

    /// <summary>Who closes the game here leaves the panel too.</summary>
    protected override void OnQuit() => Hide();
}
