using Card = Logics.Players.Card;

namespace Kelvarin.Game;

/// <summary>The album: every card by element, the selected one large with its skins, and the controls of the skin draw.</summary>
public sealed partial class GalleryPanel : Widget
{
    const int _skinSmallNum = 4;

    /// <summary>Holds the large card, and opens the inspection when it is tapped.</summary>
    [Stored] Button _showCardParent;
    [Stored] Transform _skinsParent;
    [Stored] ListView _loopList;

    /// <summary>A toggle and its mark for a new skin, for each <see cref="CardProperty"/>.</summary>
    [Stored] Toggle[] _selectors = [];
    [Stored] SceneObject[] _toggleNewSymbols = [];
    [Stored] Image _elementBkg;
    [Stored] Label _skinName;

    /// <summary>The mark on the gallery's tab.</summary>
    [Stored] SceneObject _yellowDot;

    readonly SkinSmallItem[] _skinSmallItems = new SkinSmallItem[_skinSmallNum];
    List<int> _selectedCards = [];
    CardEditItem _showCard = null!;
    int _lastSelectCardId;

    static DuelManager Manager => DuelManager.Current;
    static Card Cards => Player.Current.Card;

    /// <summary>The element whose cards are listed.</summary>
    public CardProperty LastSelectorType
    {
        get;
        set
        {
            field = value;
            ListCards();
        }
    }

    protected override void OnCreate()
    {
        _showCardParent.Clicked.Add(InspectShownCard);
        _poolBtn.Clicked.Add(OnSkinPoolClick);
        _drawBtn.Clicked.Add(OnDrawSkinClick);
        foreach (var (index, toggle) in _selectors.Index()) toggle.ValueChanged.Add(isOn => OnTypeSelect(isOn, (CardProperty)index));
    }

    protected override void OnWake()
    {
        _showCard = this.Instantiate<CardEditItem>(_showCardParent.Object);
        _showCard.Get<Image>()!.RaycastTarget = false;
        _showCard.Hide();
        for (int i = 0; i < _skinSmallItems.Length; i++)
        {
            _skinSmallItems[i] = this.Instantiate<SkinSmallItem>(_skinsParent.Object);
            _skinSmallItems[i].Initialize(this);
        }
        _loopList.Begin<SkinRowItem>(0, FillRow, row => row.Initialize(this));
    }

    public override async void Show()
    {
        base.Show();
        Manager.SetTitleText(Manager.StrCfg.DuelGallery);
        RefreshYellowDot();
        RefreshDrawSkin();
        var refresh = this.BeginRefresh();
        await Cards.SyncCardsInfo().While(refresh);
        // The list is first filled here, when it is known which cards are owned.
        if (_selectedCards.Count == 0) ListCards();
        OnSkinCardSelceted(1, false);
        RefreshNewSkinSymbol();
    }

    /// <summary>The server has sent the draws, as it does at midnight.</summary>
    public void OnDrawsArrived()
    {
        if (IsVisible) RefreshDrawSkin();
        RefreshYellowDot();
    }

    public override void Hide()
    {
        base.Hide();
        RefreshYellowDot();
    }

    public void OnTypeSelect(bool isOn, CardProperty property)
    {
        if (isOn) LastSelectorType = property;
    }

    void ListCards()
    {
        var cards = Manager.CardCfgs.Table.Where(card => card.Property == LastSelectorType && !card.IsFiller);
        _selectedCards = [.. cards.Select(card => card.Id)];
        _loopList.SetCount(SkinRowItem.RowsFor(_selectedCards.Count));
        _loopList.Refresh();
        // Otherwise each row that scrolls in would decode and upload three pictures in one frame.
        foreach (int cardId in _selectedCards)
            World.Part<Pictures>().Preload(Manager.CardSkinCfgs[Cards.GetCardSKin(cardId)].Icon.LoadSprite(AssetRoot));
    }

    void FillRow(SkinRowItem row, int index)
    {
        for (int slot = 0; row.Item(slot) is { } item; slot++)
        {
            int cardId = _selectedCards.ElementAtOrDefault(index * SkinRowItem.Capacity + slot);
            if (cardId == 0) item.Object.IsActive = false;
            else item.Display(cardId, cardId == _lastSelectCardId);
        }
    }

    public void OnSkinCardSelceted(int cardId, bool hasNewSkin)
    {
        var card = Manager.CardCfgs[cardId]!;
        _lastSelectCardId = cardId;
        _showCard.Display(cardId, false);
        _elementBkg.Sprite = Helper.getCfg<CardIllustratedCfgs>(AssetRoot).PropertyBkgs[(int)card.Property].LoadSprite(AssetRoot);
        RefreshSkinSlots(card);
        if (hasNewSkin)
        {
            Cards.InspectCard(cardId);
            RefreshNewSkinSymbol();
        }
        _loopList.Refresh();
    }

    void RefreshSkinSlots(CardCfg card)
    {
        _skinName.Text = Manager.CardSkinCfgs[_showCard.ShowSkinId].Name;
        foreach (var (index, slot) in _skinSmallItems.Index())
        {
            int skinId = card.Skins.ElementAtOrDefault(index);
            if (Cards.OwnsSkin(skinId)) slot.Display(card.Id, skinId, isWorn: skinId == _showCard.ShowSkinId);
            else slot.DisplayLock(canBeWon: skinId != 0);
        }
    }

    public void OnDressSkin(int cardId, int skinId)
    {
        _showCard.DressUpSkin(skinId);
        Cards.SwapSkin(cardId, skinId);
        RefreshSkinSlots(Manager.CardCfgs[cardId]!);
        _loopList.Refresh();
    }

    void InspectShownCard()
    {
        if (_showCard.IsVisible) Manager.InspectCardPanel.Display(_showCard.ShowCardId, _showCard.ShowSkinId);
    }

    /// <summary>Marks the element of the card that has a new skin.</summary>
    public void RefreshNewSkinSymbol()
    {
        var marked = Cards.NewSkinId == 0 ? null : Manager.CardCfgs[Manager.CardSkinCfgs[Cards.NewSkinId].CardId];
        foreach (var (index, symbol) in _toggleNewSymbols.Index()) symbol.IsActive = marked?.Property == (CardProperty)index;
    }

    /// <summary>Marks the tab while the gallery is closed and a new skin, or a draw that the app's level allows, waits in it.</summary>
    public async void RefreshYellowDot()
    {
        await AwaiterHelper.Yield;
        if (IsDestroyed || Player.Instance is null) return;
        int draws = await Cards.GetDrawSkinLeftTimes().While(this);
        var pool = Manager.DuelCfg.SkinPools[await Cards.GetCurrentSkinPool().While(this)];
        bool canDraw = draws > 0 && Cards.AppLevel >= pool.LvlLimit;
        _yellowDot.IsActive = !IsVisible && (Cards.NewSkinId != 0 || canDraw);
    }
}
