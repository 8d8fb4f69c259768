using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The store tab, which sells for duel coins.</summary>
public sealed partial class DuelStorePanel : Widget, IMessageListener
{
    [Stored] StorePanel _store;

    /// <summary>What the shopkeeper says.</summary>
    [Stored] Label _flyHint;
    [Stored] Label _duelCoinNum;

    public ModuleEnum ModuleEnum => ModuleEnum.Card;

    protected override void OnWake()
    {
        _flyHint.Text = DuelManager.Current.DuelCfg.UpgradeHint;
        _store.Initialize(Player.Current.Card.Store, FlyTip.Refuse);
    }

    public override void Show()
    {
        base.Show();
        DuelManager.Current.SetTitleText(DuelManager.Current.StrCfg.DuelStore);
        Refresh();
    }

    public override void Hide()
    {
        _store.ClearSelection();
        base.Hide();
    }

    /// <summary>The offers also change at midnight, while the store may be open.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetStoreInfoP or BuyCommodityP or GetCardsInfoP && IsVisible) Refresh();
    }

    async void Refresh()
    {
        _store.Refresh();
        _duelCoinNum.Text = $"{await Player.Current.Card.GetDuelCoin().While(this)}";
    }
}
