using NetMsg.App;
using NetMsg.CrazyShopping;
using MailableCard = NetMsg.Card.MailableCard;

namespace Kelvarin.Game;

/// <summary>Orders the selected cards: to which address, and paid with what.</summary>
public sealed partial class ConfirmOrderPanel : Frame
{
    /// <summary>Cards always go to the player's first address.</summary>
    const int AddressIndex = 0;

    /// <summary>Shown while there is no address.</summary>
    [Stored] SceneObject _addAddrdesc;
    [Stored] Label _addrInfo;

    /// <summary>Add and edit.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _addrBtnsParent;
    [Stored] PostCardRow _cardContainer;
    [Stored] Toggle _moneyChanel, _ticketChanel;
    [Stored] Label _moneyCost, _moneyText, _ticketCost, _ticktText;
    [Stored] Button _postBtn;

    PostCostType _payType;
    List<MailableCard> _selectedCards = [];

    static BuyManager Manager => BuyManager.Current;
    static BuyCfg BuyCfg => Manager.BuyCfg;
    static CrazyShopping Shop => Player.Current.CrazyShopping;

    protected override void OnWake()
    {
        _addrBtnsParent.GetChildComponent<Button>(0)!.Clicked.Add(() => Manager.EditAddressPanel.Display());
        _addrBtnsParent.GetChildComponent<Button>(1)!.Clicked.Add(EditAddress);
        _moneyCost.Text = string.Format(BuyCfg.PostCostFmt, BuyCfg.PostMoneyCost);
        _ticketCost.Text = string.Format(BuyCfg.TicketCostFmt, BuyCfg.PostTicketCost);
        _moneyChanel.ValueChanged.Add(isOn => _payType = isOn ? PostCostType.Gold : _payType);
        _ticketChanel.ValueChanged.Add(isOn => _payType = isOn ? PostCostType.Ticket : _payType);
        _postBtn.Clicked.Add(OnOrderClick);
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitle(Manager.StrCfg.BuyTitleConfirmOrder);
        RefreshAddress();
        RefreshBalances();
    }

    public void Display(List<MailableCard> selectedCards)
    {
        Show();
        SetCards(selectedCards);
    }

    void SetCards(List<MailableCard> cards)
    {
        _selectedCards = cards;
        _cardContainer.Display(cards);
    }

    async void RefreshAddress()
    {
        var addresses = await Shop.GetAddrInfosAsync().While(this);
        bool hasAddress = addresses.Count > 0;
        _addAddrdesc.IsActive = !hasAddress;
        _addrInfo.Object.IsActive = hasAddress;
        _addrBtnsParent.Object.Child(0).IsActive = !hasAddress;
        _addrBtnsParent.Object.Child(1).IsActive = hasAddress;
        if (addresses is not [var first, ..]) return;
        _addrInfo.Text = string.Format(BuyCfg.AddrInfoFmt, first.Address, first.Door, first.Name, first.Phone);
    }

    async void RefreshBalances()
    {
        _moneyText.Text = string.Format(BuyCfg.ChanelMoneyFmt, await Shop.PostMoney.Get().While(this));
        _ticktText.Text = string.Format(BuyCfg.ChanelTicketFmt, await Shop.Ticket.Get().While(this));
    }

    async void EditAddress()
    {
        if (await Shop.GetAddrInfosAsync().While(this) is [var first, ..]) Manager.EditAddressPanel.Display(first);
    }

    async void OnOrderClick()
    {
        if ((await Shop.GetAddrInfosAsync().While(this)).Count == 0) FlyTip.Refuse(Manager.StrCfg.PostNeedAddr);
        else if (_payType == PostCostType.Gold && await Shop.PostMoney.Get().While(this) < BuyCfg.PostMoneyCost)
            FlyTip.Refuse(BuyCfg.PostMoneyNotEnough);
        else if (_payType == PostCostType.Ticket && await Shop.Ticket.Get().While(this) < BuyCfg.PostTicketCost)
            FlyTip.Refuse(BuyCfg.PostTicketNotEnough);
        else Manager.MessagePanel.DisplayConfirmOrder();
    }

    /// <summary>Places the order.</summary>
    public async void OnConfirmOrder()
    {
        if (_selectedCards.Count == 0) return;
        var reply = await Shop.GenOrderAsync(_selectedCards.ConvertAll(card => card.CardId), AddressIndex, _payType).While(this);
        if (reply.Result != MakeOrderResult.Success)
        {
            FlyTip.Refuse(Manager.StrCfg.PostNeedAddr);
            return;
        }
        Manager.PostCardPanel.ClearPostCards();
        SetCards([]);
        RefreshBalances();
        Manager.MessagePanel.DisplayGenOrder(reply.OrderId, await UnlockPrisonBreak().While(this));
    }

    /// <summary>Installs the app that the first order brings. Returns what announces it, or null if there is nothing new.</summary>
    async CoroutineTask<Action?> UnlockPrisonBreak()
    {
        const int id = (int)AppType.PrisonBreak;
        var apps = Player.Current.AppSets;
        if (apps.GetAppByCfgId(id) is not null) return null;
        var reply = await apps.InstallAsync(id, null);
        if (reply.Result != InstallResult.Success) return null;
        if (HomePage.Instance is { } home) await home.InstallNewApp(reply.AppId, backToMain: true);
        var app = Helper.getCfg<AppCfgs>(AssetRoot)[id]!;
        return () => SimpleMsgBox.Instance.DisplayUnlockApp(app, Helper.getCfg<PrisonBreakCfg>(SimpleMsgBox.Instance).UnlockTitle);
    }
}
