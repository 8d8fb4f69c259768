using NetMsg.App;
using NetMsg.Dragon;

namespace Kelvarin.Game;

/// <summary>The choice of the dragon to fuse with the shown one.</summary>
public sealed partial class MergeSelectPanel : Frame
{
    [Stored] public BreedAppItem? LastSelectItem;
    [Stored] Label _descText, _cautionText;
    [Stored] Transform _appItemParent;
    [Stored] SceneObject _tips;
    [Stored] Button _cancelBtn, _confirmBtn;
    [Stored] MergeAnimPanel _mergeAnimPanel;

    FreeUsedList<BreedAppItem> _freeUsedList = null!;
    Dragon? _partner;

    static BreedManager Manager => BreedManager.Instance;

    protected override void OnCreate()
    {
        _freeUsedList = this.CreatePool<BreedAppItem>(item => item.Initialize(this));
        _cancelBtn.Clicked.Add(FrameStack.Backrack);
        _confirmBtn.Clicked.Add(OnConfirmClick);
    }

    public override void Show()
    {
        base.Show();
        _descText.Text = Manager.StringCfgs.MergeDesc;
        _cautionText.Text = Manager.StringCfgs.MergeCaution;
        Choose(null);
        foreach (var dragon in Player.Current.Dragons.DragonDict.Values)
            if (dragon.Id != BreedManager.DragonId && dragon.Level >= Manager.BreedCfg.FuseLvlLimit) CreateAppItem().Display(dragon);
        _tips.IsActive = _freeUsedList.Used.Count == 0;
    }

    public override void Hide()
    {
        // Drops a confirmation that still waits for the fighters or the bag.
        this.BeginRefresh();
        base.Hide();
        _freeUsedList.Recycle();
    }

    public BreedAppItem CreateAppItem() => _freeUsedList.Alloc(_appItemParent.Object);

    public void Choose(BreedAppItem? item)
    {
        LastSelectItem.Live()?.ClearSelect();
        LastSelectItem = item;
        _confirmBtn.Interactable = item is not null;
    }

    public async void OnConfirmClick()
    {
        if (LastSelectItem?.Dragon is not { } partner) return;
        var (player, refresh) = (Player.Current, this.BeginRefresh());
        var fighters = await player.Map.GetMapFightersAsync().While(refresh);
        if (fighters.Contains(BreedManager.DragonId) || fighters.Contains(partner.Id))
        {
            FlyTip.Refuse(Manager.StringCfgs.FuseMapFighter);
            return;
        }
        var bag = await player.Equip.GetEquip().While(refresh);
        int appLevel = Math.Max(App.DefaultLevel, player.AppSets.GetAppLevelByCfgId((int)AppType.Breed));
        if (bag.Equips!.Count >= Manager.EquipCfgs.GetCapacity(appLevel))
        {
            FlyTip.Refuse(Manager.EquipCfgs.EquipFull);
            return;
        }
        _partner = partner;
        FrameStack.Backrack();
        MergeDragon();
    }

    public async void MergeDragon()
    {
        var (shown, partner) = (Manager.DragonInfo, _partner!);
        // Leaving the scene would drop the reply, and leave two apps without their dragons.
        Manager.IgnoresBackKey = true;
        var result = await Player.Current.Dragons.MergeDragonAsync(shown.Id, partner.Id);
        Manager.IgnoresBackKey = false;
        if (result == DragonFuseResult.Success) _mergeAnimPanel.Display(shown.CfgId, partner.CfgId, OnCoverBack, OnAnimEnd);
        else
        {
            FlyTip.Refuse(result switch
            {
                DragonFuseResult.InFight => Manager.StringCfgs.FuseMapFighter,
                DragonFuseResult.EquipFull => Manager.EquipCfgs.EquipFull,
                DragonFuseResult.NeedLevel => Manager.StringCfgs.FuseNotReady,
                _ => Manager.StringCfgs.DragonIsGone,
            });
        }
    }

    static void OnCoverBack() => Manager.RemoveModel();

    void OnAnimEnd()
    {
        // The connection may have ended during the animation; the next login removes the apps then.
        if (Player.Instance is not { } player) return;
        player.Dragons.OnMergeSuccess(BreedManager.DragonId, _partner!.Id);
        LoadScene.Load(LoadScene.MainScene);
    }
}
