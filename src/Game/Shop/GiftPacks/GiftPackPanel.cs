using NetMsg.CrazyShopping;
using NetMsg.Player;

namespace Kelvarin.Game;

/// <summary>The gift packs on sale.</summary>
public sealed partial class GiftPackPanel : Frame, IMessageListener
{
    [Stored] Label _timeHint, _bottomText;
    [Stored] SceneObject _content;
    [Stored] public GiftPackExamplesPanel ExamplesPanel;

    FreeUsedList<GiftPackItem> _freeUsedList = null!;

    static BuyManager Manager => BuyManager.Current;
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    public ModuleEnum ModuleEnum => ModuleEnum.Player;

    /// <summary>A new day restocks the packs.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is DayRefreshP && IsVisible) Refresh();
    }

    protected override void OnCreate() => _freeUsedList = this.CreatePool<GiftPackItem>(item => item.Initialize(this));

    public override void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitlePayTest);
        (_timeHint.Text, _bottomText.Text) = (Manager.BuyCfg.BuyGiftTimeLimit, Manager.BuyCfg.GiftBottomDesc);
        Refresh();
    }

    async void Refresh()
    {
        var packs = await Shop.GetGiftPackInfosAsync().While(this.BeginRefresh());
        _freeUsedList.Recycle();
        foreach (var pack in packs) _freeUsedList.Alloc(_content).Display(pack);
    }

    public async void Buy(PayGiftCommodityCfg pack)
    {
        var reply = await Shop.BuyGiftPackAsync(pack.Id).While(this);
        if (reply.Result == BuyGiftPackageResult.Success) Manager.BuyAnimPanel.Display(pack);
        else _ = SimpleMsgBox.Instance.DisplayCaution(Manager.BuyCfg.GiftNoMoreHint, isAutoHide: false);
        Refresh();
    }
}
