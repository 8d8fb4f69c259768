namespace Kelvarin.Game;

/// <summary>Offers the player's gifts for the character of the conversation. A tap on the box opens the list.</summary>
public sealed partial class SendGiftWidget : AssetNodeWidget
{
    [Stored] ScrollView _giftScollList;

    /// <summary>Shown while there are more gifts to the right, and while there is none.</summary>
    [Stored] SceneObject _triObj, _tipObj;
    [Stored] Button _sendBtn, _boxBtn;
    [Stored] ToggleGroup _group;

    FreeUsedList<NpcGiftItem> _giftItemList = null!;
    int _giftReciver;

    GiftItemCfg GiftCfg => Helper.getCfg<GiftItemCfg>(AssetRoot);
    ChatNpcPanel Conversation => Object.GetInParents<ChatNpcPanel>()!;

    public void DisplayGiftsForNpc(int npcId)
    {
        _giftReciver = npcId;
        Object.IsActive = true;
        Conversation.ShowLastLine();
    }

    public void HideBox()
    {
        _giftReciver = 0;
        CloseList();
        Object.IsActive = false;
    }

    protected override void OnCreate()
    {
        _giftItemList = this.CreatePool<NpcGiftItem>(item => item.Initialize(_group, OnSelected));
        _boxBtn.Clicked.Add(OnBoxClick);
        _sendBtn.Clicked.Add(OnSendClick);
        _giftScollList.ValueChanged.Add(_ => RefreshTriangle());
    }

    async void OnBoxClick()
    {
        if (_giftScollList.Object.IsActive)
        {
            CloseList();
            return;
        }
        var refresh = this.BeginRefresh();
        int receiver = _giftReciver;
        var owned = await Player.Current.WishMission.GetGiftsAsync().While(refresh);
        if (receiver != _giftReciver) return;
        _giftItemList.Recycle();
        foreach (int id in owned.Where(id => GiftCfg[id]?.ReciverId == receiver))
            _giftItemList.Alloc(_giftScollList.Content!.Object).Display(GiftCfg[id]!);
        _tipObj.IsActive = _giftItemList.Used.Count == 0;
        _giftScollList.Object.IsActive = true;
        Conversation.ShowLastLine();
        _giftScollList.RectTransform.ForceLayout();
        _giftScollList.HorizontalNormalizedPosition = 0;
        RefreshTriangle();
    }

    void OnSelected(bool isOn) => _sendBtn.Object.IsActive = isOn;

    void OnSendClick()
    {
        if (_group.Active?.Get<NpcGiftItem>() is not { } item) return;
        HideBox();
        Conversation.SendGift(item.GiftId);
    }

    void CloseList()
    {
        this.BeginRefresh();
        _giftScollList.Object.IsActive = false;
        _giftItemList.Recycle();
        _sendBtn.Object.IsActive = false;
    }

    void RefreshTriangle()
    {
        bool hasMore = _giftScollList.Content!.Width > _giftScollList.RectTransform.Width;
        _triObj.IsActive = hasMore && _giftScollList.HorizontalNormalizedPosition < 0.99f;
    }
}

/// <summary>A gift that the player can select.</summary>
[Child<Toggle>]
public sealed partial class NpcGiftItem : AssetNodeWidget, IRecyclable
{
    [Stored] Image _giftIcon;
    [Stored] Label _giftName;

    Toggle Toggle => Get<Toggle>()!;

    public int GiftId { get; private set; }

    public void Initialize(ToggleGroup group, Action<bool> onSelected)
    {
        Toggle.Group = group;
        Toggle.ValueChanged.Add(onSelected);
    }

    public void Display(GiftItem gift)
    {
        GiftId = gift.Id;
        _giftIcon.Sprite = gift.Icon.LoadSprite(AssetRoot);
        _giftName.Text = gift.Name;
    }

    public void Recycle()
    {
        Toggle.IsOn = false;
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
