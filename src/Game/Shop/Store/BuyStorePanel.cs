using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>The shop's page with the goods of the day.</summary>
public sealed partial class BuyStorePanel : Frame, IMessageListener
{
    [Stored] StorePanel _store;

    public ModuleEnum ModuleEnum => ModuleEnum.CrazyShopping;

    protected override void OnWake() => _store.Initialize(Player.Current.CrazyShopping.Store, Refuse);

    static void Refuse(string text) => _ = SimpleMsgBox.Instance.DisplayCaution(text, isAutoHide: false);

    public override void Show()
    {
        base.Show();
        BuyManager.Current.SetTitle(BuyManager.Current.StrCfg.BuyTitleStore);
        _store.Refresh();
    }

    public override void Hide()
    {
        _store.ClearSelection();
        base.Hide();
    }

    /// <summary>The goods also change at midnight, while the page may be open.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetStoreInfoP or BuyCommodityP && IsVisible) _store.Refresh();
    }
}
