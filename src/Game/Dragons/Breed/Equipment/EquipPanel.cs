using NetMsg.Equip;

namespace Kelvarin.Game;

/// <summary>The piece that the dragon wears and those in the bag. The selected one can be upgraded, worn or resolved.</summary>
public sealed partial class EquipPanel : Frame, IMessageListener
{
    /// <summary>The room that is kept below the selected item.</summary>
    const float ScrollMargin = 48;

    [Stored] public TabBar EquipTabBar;
    [Stored] public SceneObject NoEquipmentObj;
    [Stored] TextField _nameInput;
    [Stored] RectTransform _viewport;
    [Stored, Sound] string _upgradeSound = "";

    FreeUsedList<EquipItem> _freeList = null!;
    EquipItem? _lastSelected;

    public ModuleEnum ModuleEnum => ModuleEnum.Equip;

    static BreedManager Manager => BreedManager.Instance;
    static StringCfg Strings => Manager.StringCfgs;
    static Equip Bag => Player.Current.Equip;

    /// <summary>
    /// The selected item, unless its upgrade is still unanswered: its level, and with it every price, is about to change.
    /// </summary>
    EquipItem? Ready => _lastSelected is { } item && !Bag.IsUpgrading(item.EquipInfo.EquipId) ? item : null;

    protected override void OnCreate()
    {
        _freeList = this.CreatePool<EquipItem>(item => item.Initialize(this));
        EquipTabBar.OnSelected = tab => Select((EquipItem)tab);
    }

    public override void Show()
    {
        base.Show();
        Manager.CurrentPanelType = BreedManager.PanelType.Equipment;
        Manager.FoodBt.Object.IsActive = false;
        Manager.EquipObj.IsActive = false;
        NoEquipmentObj.GetInChildren<Label>()!.Text = Strings.NoEquipmentTips;
        EquipTabBar.Object.Rect!.AnchoredPosition = default;
        Fill();
    }

    public override void Hide()
    {
        // Drops a filling that still waits for the bag.
        this.BeginRefresh();
        Clear();
        base.Hide();
    }

    async void Fill()
    {
        var bag = await Bag.GetEquip().While(this.BeginRefresh());
        var dragon = Manager.DragonInfo;
        if (dragon.IsEquiped()) _freeList.Alloc(EquipTabBar.Object).Display(dragon.Equip!, isEquiped: true);
        foreach (var piece in bag.Equips!.Values) _freeList.Alloc(EquipTabBar.Object).Display(piece, isEquiped: false);
        NoEquipmentObj.IsActive = _freeList.Used.Count == 0;
    }

    void Clear()
    {
        EquipTabBar.Clear();
        _freeList.Recycle();
        _lastSelected = null;
    }

    void Select(EquipItem item)
    {
        _lastSelected?.DisplaySelectedState(false);
        _lastSelected = item;
        item.DisplaySelectedState(true);
        ShowPosition(item);
    }

    /// <summary>Names the item's place in the title, and scrolls until it is in view with its buttons.</summary>
    void ShowPosition(EquipItem item)
    {
        string place = string.Format(Strings.Fraction, item.Object.SiblingIndex + 1, EquipTabBar.Object.ChildCount);
        _nameInput.SetWithoutNotify($"{Strings.EquipPageName} {place}");

        var (content, row) = (EquipTabBar.Object.Rect!, item.Object.Rect!);
        content.ForceLayout();
        float top = -row.AnchoredPosition.Y - row.Height * (1 - row.Pivot.Y);
        float scroll = Math.Clamp(content.AnchoredPosition.Y, top + row.Height + ScrollMargin - _viewport.Height, top);
        content.AnchoredPosition = new(0, Math.Max(0, scroll));
    }

    public void OnUpgradeClick()
    {
        if (Ready is not { } item) return;
        if (GetUpgradeRefusal(item.EquipInfo) is { } refusal)
        {
            FlyTip.Refuse(refusal);
            return;
        }
        if (item.IsEquiped) Player.Current.Dragons.UpgradeEquip(Manager.DragonInfo.Id);
        else Bag.UpgradeReq(item.EquipInfo.EquipId);
        RefreshItems();
    }

    /// <summary>All of them, since each shows the material in stock.</summary>
    void RefreshItems()
    {
        foreach (var item in _freeList.Used) item.RefreshMutable();
    }

    static string? GetUpgradeRefusal(EquipInfo piece)
    {
        var cost = Manager.EquipCostCfgs[piece.Level]!;
        if (Player.Current.Gold < cost.UpgradeGold) return Strings.InstallNeedMoreGold;
        if (Bag.Materials < cost.UpgradeMatCount) return Strings.NeedMoreMaterial;
        return piece.Level >= Manager.EquipCfgs.FullLevel ? Strings.EquipUpgradeMaxLvl : null;
    }

    /// <summary>Shows the outcome of an upgrade, also while the panel is closed. The model has applied or refunded it already.</summary>
    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable message)
    {
        if (message is not UpgradeP reply) return;
        string? text = reply.Result switch
        {
            UpgradeResult.Success => Strings.EquipUpgradeSucc,
            UpgradeResult.MaxLevel => Strings.EquipUpgradeMaxLvl,
            UpgradeResult.NoGold => Strings.BTMoneyLess,
            UpgradeResult.NoMaterial => Strings.NeedMoreMaterial,
            _ => null,
        };
        if (text is not null) FlyTip.Show(text);
        RefreshItems();
        if (reply.Result != UpgradeResult.Success) return;
        AudioManager.Play(AudioChannelType.Foreground, _upgradeSound);
        _freeList.Used.FirstOrDefault(item => item.EquipInfo.EquipId == Bag.LastUpgradeId)?.PlayUpgradeAnim();
    }

    public void OnEquipClick()
    {
        if (Ready is not { } item || Manager.IsWornPieceUpgrading) return;
        if (item.IsEquiped) TakeOff(item);
        else PutOn(item);
        RefreshDragon();
    }

    static void TakeOff(EquipItem item)
    {
        item.RefreshEquipState(false);
        Player.Current.Dragons.UnWieldEquip(Manager.DragonInfo.Id, sync: true);
    }

    void PutOn(EquipItem item)
    {
        var first = EquipTabBar.Object.Child(0).Get<EquipItem>()!;
        int place = item.Object.SiblingIndex;
        item.Object.SiblingIndex = 0;
        first.Object.SiblingIndex = place;
        first.RefreshEquipState(false);
        item.RefreshEquipState(true);
        ShowPosition(item);
        Player.Current.Dragons.PutOnEquip(Manager.DragonInfo.Id, item.EquipInfo.EquipId);
        Manager.DragonAnimator?.PlayInteractAnimation();
    }

    public void OnResolveClick()
    {
        if (Ready is not { } item) return;
        int material = Manager.EquipCostCfgs[item.EquipInfo.Level]!.ResolveCount;
        Manager.MessageBox.Show(BreedMessageType.Equip, material, () => Resolve(item, material));
    }

    void Resolve(EquipItem item, int material)
    {
        if (item.IsEquiped) Player.Current.Dragons.ResolveEquip(Manager.DragonInfo.Id);
        else Bag.ResolveReq(item.EquipInfo.EquipId);
        Bag.ModifyMaterial(material, noticeSvr: false);
        RefreshDragon();
        Clear();
        Fill();
        _nameInput.SetWithoutNotify(Strings.EquipPageName);
    }

    static void RefreshDragon()
    {
        Manager.RefreshEquipBox();
        Manager.PropertyPanel.RefreshBaseProperty();
    }
}
