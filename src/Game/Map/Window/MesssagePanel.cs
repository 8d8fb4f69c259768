using NetMsg.Map;

namespace Kelvarin.Game;

/// <summary>Every message box of the map: one page each, over the same two buttons. A new box replaces the open one.</summary>
public sealed partial class MesssagePanel : Widget
{
    [Stored] Label _title;
    [Stored] MutexShowItem _helpItem, _roamItem, _rwdItem, _questItem, _powerItem, _goldItem, _dragonsItem, _eggItem, _locationItem;
    [Stored] MutexShowItem _tripItem;

    /// <summary>Holds the cancel button, and the confirm button with its price.</summary>
    [Stored, Child<Button>(0), Child<Button>(1), Child<Label>(1, 1, 1)] SceneObject _btnParent;
    [Stored] Button _closeBtn;
    [Stored] MapManager _mapManager;
    [Stored] MapRoamPanel _roamPanel;

    RadioGroup _group = null!;
    Button _cancelBtn = null!, _confirmBtn = null!;
    Action? _onConfirm;

    StringCfg StrCfg => _mapManager.StrCfg;
    MapCfg MapCfg => _mapManager.MapCfg;

    protected override void OnCreate()
    {
        _group = _helpItem.Object.Parent!.Require<RadioGroup>();
        (_cancelBtn, _confirmBtn) = (_btnParent.Child(0).Get<Button>()!, _btnParent.Child(1).Get<Button>()!);
        _cancelBtn.Clicked.Add(Hide);
        _closeBtn.Clicked.Add(Hide);
        _confirmBtn.Clicked.Add(Confirm);
    }

    void Confirm()
    {
        var action = _onConfirm;
        Hide();
        // It may open another box.
        action?.Invoke();
    }

    public override void Hide()
    {
        base.Hide();
        RevertBtn();
    }

    void RevertBtn()
    {
        _onConfirm = null;
        _cancelBtn.Object.MoveToBack();
        SetButtons(cancel: null, StrCfg.Ok, price: null);
    }

    void SetButtons(string? cancel, string confirm, int? price)
    {
        _cancelBtn.Object.IsActive = cancel is not null;
        _cancelBtn.SetText(cancel ?? StrCfg.Cancel);
        _confirmBtn.SetText(confirm);
        var tag = _confirmBtn.Object.Child(1);
        tag.IsActive = price is not null;
        tag.Child(1).Get<Label>()!.Text = $"{StrCfg.SubSign}{price}";
    }

    void Open(MutexShowItem page, string title)
    {
        RevertBtn();
        Show();
        _title.Text = title;
        _group.NotifySelected(page);
    }

    public void DisplayHelpBox() => Open(_helpItem, MapCfg.HelpTitle);
    public void DisplayMissLocation() => Open(_locationItem, MapCfg.MissLocationTitle);
    public void DisplayPowerShortage() => Open(_powerItem, MapCfg.PowerShortageTitle);
    public void DisplayGoldShortage() => Open(_goldItem, MapCfg.GoldShortageTitle);

    /// <summary>Says that the fight with another monster ends the paid trip.</summary>
    /// <param name="tripTarget">The monster that the player has paid to reach.</param>
    /// <param name="fight">Runs if the player fights all the same.</param>
    public void DisplayTripLost(int tripTarget, Action fight)
    {
        Open(_tripItem, MapCfg.TripLostTitle);
        _tripItem.GetChildComponent<Image>(0)!.Sprite = _mapManager.GetMonsterDragonMapImage(tripTarget);
        _onConfirm = fight;
        SetButtons(MapCfg.KeepTripName, MapCfg.DropTripName, price: null);
    }

    /// <param name="fight">Runs if the player fights all the same.</param>
    public void DisplayEggFull(Action fight)
    {
        Open(_eggItem, MapCfg.EggFullTitle);
        var egg = Helper.getCfg<AppCfgs>(AssetRoot)[(int)NetMsg.App.AppType.Egg]!;
        _eggItem.GetChildComponent<Image>(0)!.Sprite = egg.CurThemeAppIcon.LoadSprite(AssetRoot);
        _eggItem.GetChildComponent<Label>(1)!.Text = MapCfg.EggFullHint;
        _onConfirm = fight;
        SetButtons(MapCfg.CancelFightTxt, MapCfg.ContinueFightTxt, price: null);
        _cancelBtn.Object.MoveToFront();
    }

    /// <param name="time">Seconds.</param>
    /// <param name="cost">Gold. Without enough of it, the confirm button says so instead.</param>
    public void DisplayRoamBox(int time, int cost, Action onConfirm)
    {
        Open(_roamItem, MapCfg.RoamConfirmTitle);
        if (Player.Current.Map.GetFighter((int)FighterPos.Centre) is { } dragon)
            _roamItem.GetChildComponent<Image>(0)!.Sprite = MapCfg.GetTripDragon(dragon.Cfg).LoadSprite(AssetRoot);
        bool isTravelling = Player.Current.Map.Info!.CurrentTarget != 0;
        _roamItem.GetChildComponent<Label>(1)!.Text = isTravelling ? MapCfg.RoamInsteadDesc : MapCfg.RoamDesc;
        _roamItem.GetChildComponent<Label>(2)!.Text = MapRoamPanel.FormatTime(time);
        SetButtons(MapCfg.RoamCancelName, MapCfg.RoamConfirmName, cost);
        _onConfirm = Player.Current.Gold < cost ? DisplayGoldShortage : onConfirm;
    }
}
