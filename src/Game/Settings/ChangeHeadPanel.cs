using NetMsg.Setting;

namespace Kelvarin.Game;

/// <summary>Lists the heads that the player can wear or buy, and shows the selected one's portrait.</summary>
public partial class ChangeHeadPanel : Widget
{
    [Stored] Image _protrait, _moneyIcon;
    [Stored] ScrollView _scrollRect;
    [Stored] Button _cancelBtn, _changeBtn;
    [Stored] Label _changeBtnDesc, _price;

    SetManager _manager = null!;
    FreeUsedList<SetHeadItem> _freeList = null!;
    int _seletedUsableIndex;

    /// <summary>
    /// The item with the ring. It keeps it when a button takes the input focus, because it is still what would be bought.
    /// </summary>
    SetHeadItem? _highlighted;

    protected override void OnCreate()
    {
        _manager = Object.GetInParents<SetManager>()!;
        _freeList = this.CreatePool<SetHeadItem>(item => item.Initialize(this));
        _cancelBtn.Clicked.Add(Hide);
        _changeBtn.Clicked.Add(OnChangeClick);
    }

    public override async void Show()
    {
        base.Show();
        _protrait.Sprite = _manager.GetPortraitSprite(Setting.Card.Head);
        var owned = await Player.Current.Setting.GetHeadAsync().While(this.BeginRefresh());

        _freeList.Recycle();
        foreach (var (index, head) in _manager.SetCfg.UsableHeads.Index())
        {
            if (head.GainType == HeadGainType.Gift && !owned[head.HeadId]) continue;
            bool isInUse = head.HeadId == Setting.Card.Head;
            var item = _freeList.Alloc(_scrollRect.Content!.Object);
            item.Display(index, _manager.GetHeadSprite(head.HeadId), owned[head.HeadId], isInUse);
            if (isInUse) item.Select();
        }
    }

    public override void Hide()
    {
        base.Hide();
        _seletedUsableIndex = 0;
        _changeBtn.Interactable = true;
        _changeBtnDesc.Text = _manager.SetCfg.ChangeBtnDescs[0];
        _moneyIcon.Object.IsActive = _price.Object.IsActive = false;
        _freeList.Recycle();
    }

    public void OnHeadItemSelected(SetHeadItem item)
    {
        var cfg = _manager.SetCfg;
        var head = cfg.UsableHeads[item.UsableIndex];
        _seletedUsableIndex = item.UsableIndex;
        _highlighted?.Highlight(false);
        _highlighted = item;
        item.Highlight(true);
        _protrait.Sprite = _manager.GetPortraitSprite(head.HeadId);
        _changeBtn.Interactable = head.HeadId != Setting.Card.Head;
        _changeBtnDesc.Text = cfg.ChangeBtnDescs[item.IsOwned ? 0 : 1];

        var offer = item.IsOwned ? null : head as BuyHeadCfg;
        _moneyIcon.Object.IsActive = _price.Object.IsActive = offer is not null;
        if (offer is null) return;
        _moneyIcon.Sprite = _manager.MoneyCfg[offer.MoneyType].LoadSprite(_manager);
        _price.Text = string.Format(cfg.PriceFmt, offer.Price);
    }

    /// <summary>Wears the selected head, and buys it first if necessary.</summary>
    public async void OnChangeClick()
    {
        var setting = Player.Current.Setting;
        var head = _manager.SetCfg.UsableHeads[_seletedUsableIndex];
        if (!await setting.IsHeadUnlocked(head.HeadId) && head is BuyHeadCfg offer)
            ShowRefusal(await setting.BuyHead(offer).While(this), offer);
        if (!await setting.IsHeadUnlocked(head.HeadId)) return;

        await setting.SetHead(head.HeadId).While(this);
        _manager.RefreshPlayerInfo();
        Hide();
    }

    void ShowRefusal(BuyHeadResult result, BuyHeadCfg offer)
    {
        var texts = _manager.StrCfgs;
        string? reason = result switch
        {
            BuyHeadResult.NoMoney => offer.MoneyType == MoneyType.Gold ? texts.BTMoneyLess : texts.BTDiamondLess,
            BuyHeadResult.Again => texts.AlreadyOwnHead,
            _ => null,
        };
        if (reason is not null) SimpleMsgBox.Instance.DisplayCaution(reason, isAutoHide: false);
    }
}
