namespace Kelvarin.Game;

/// <summary>
/// Edits one deck: a row of slots above a filtered, paged list of the player's other cards. A subclass supplies the limits, the place
/// where the deck is kept, and the match that it is for. Only a complete deck is saved, so that place keeps the last complete one while
/// cards are taken out.
/// </summary>
public abstract partial class DeckEditPanel : Frame
{
    const int _containerCapacity = 6;

    [Stored] HorizontalLayoutGroup _deckItemParent;
    [Stored] Button _leftArrowBtn, _rightArrowBtn, _fightBtn;

    /// <summary>The type filter: all cards, then one toggle for each <see cref="CardType"/>.</summary>
    [Stored] Toggle[] _leftToggles = [];

    /// <summary>The price filter: one toggle for each price from 1, then all cards.</summary>
    [Stored] Toggle[] _rightToggles = [];
    [Stored] Label _pageText, _summaryText;

    /// <summary>Shown while the deck has free slots.</summary>
    [Stored] SceneObject _freeSlotHint;

    /// <summary>Its parent is shown and hidden with it.</summary>
    [Stored] Label _insertHintText;
    [Stored] float _hintDuration;

    /// <summary>Shown while no card passes the filters.</summary>
    [Stored] SceneObject _emptyHint;

    /// <summary>Where a dragged card is dropped to add it, and to remove it.</summary>
    [Stored] public RectTransform DeckRect, CardRect;
    [Stored] public DeckViewCardPanel DeckViewCardPanel;

    readonly CardEditItem[] _cardItems = new CardEditItem[_containerCapacity];
    readonly TimerValueRef _hintTimer = new();
    FreeUsedList<DeckEditItem> _freelList = null!;
    List<CardCfg> _cardOutDeck = [], _cardSelecting = [];

    /// <summary>The deck as it was last loaded or saved.</summary>
    List<int> _savedDeck = [];

    bool _isLoading;

    /// <summary>Set by a click on the match button while the deck is loading; the match then begins after that.</summary>
    bool _wantsFight;
    DeckAnalyseInfo _deckAnalyseInfo;
    int _leftSelectIndex, _rightSelectIndex, _pageIndex;

    /// <summary>The ids of the cards in the deck. This is the panel's own list; the model changes only when it is saved.</summary>
    protected List<int> CardInDeck { get; private set; } = [];

    protected abstract DeckCardLimt DeckLimitCfg { get; }

    bool IsDeckComplete => CardInDeck.Count == DeckLimitCfg.Size;

    protected static DuelManager Manager => DuelManager.Current;

    int PageCount => Math.Max(1, (_cardSelecting.Count + _containerCapacity - 1) / _containerCapacity);

    /// <summary>Returns a copy of the deck to edit.</summary>
    protected abstract CoroutineTask<List<int>> GetDeckInfo();

    /// <param name="deck">A complete deck, which the panel doesn't change any more.</param>
    protected abstract CoroutineTask SaveDeck(List<int> deck);

    /// <summary>Signs up for a match with the complete deck.</summary>
    protected abstract void Fight();

    protected override void OnCreate()
    {
        _freelList = this.CreatePool<DeckEditItem>(slot => slot.Initialize(this));
        _rightSelectIndex = _rightToggles.Length - 1;
        BindFilter(_leftToggles, index => _leftSelectIndex = index);
        BindFilter(_rightToggles, index => _rightSelectIndex = index);
        _leftArrowBtn.Clicked.Add(() => ShowPage(_pageIndex - 1));
        _rightArrowBtn.Clicked.Add(() => ShowPage(_pageIndex + 1));
        _fightBtn.Clicked.Add(OnFightClick);
    }

    protected override void OnWake()
    {
        for (int i = 0; i < _cardItems.Length; i++)
        {
            _cardItems[i] = this.Instantiate<CardEditItem>(CardRect.Object);
            _cardItems[i].Panel = this;
            _cardItems[i].Hide();
        }
    }

    void BindFilter(Toggle[] toggles, Action<int> select)
    {
        foreach (var (index, toggle) in toggles.Index())
        {
            toggle.ValueChanged.Add(isOn =>
            {
                if (!isOn) return;
                select(index);
                RefreshCardSelecting();
                ShowPage(0);
            });
        }
    }

    public override void Show()
    {
        base.Show();
        var limit = DeckLimitCfg;
        _deckItemParent.Spacing = limit.DeckSpacing;
        _freelList.Recycle();
        for (int i = 0; i < limit.Size; i++)
            _freelList.Alloc(_deckItemParent.Object).DisplaySlot(i < limit.VanguardNum ? CardType.Vanguard : CardType.Guard);
        LoadDeck();
    }

    public override void Hide()
    {
        base.Hide();
        DropUnsavedChanges();
        _freelList.Recycle();
        // The back key may close the panel in the middle of a drag.
        CardEditDragItem.HideIfShown();
    }

    /// <summary>Replaces the edited deck with the one that <see cref="GetDeckInfo"/> returns.</summary>
    protected async void LoadDeck()
    {
        var refresh = this.BeginRefresh();
        DropUnsavedChanges();
        (_isLoading, _wantsFight) = (true, false);
        await Player.Current.Card.SyncCardsInfo().While(refresh);
        CardInDeck = await GetDeckInfo().While(refresh);
        _savedDeck = [.. CardInDeck];
        _isLoading = false;
        if (!IsVisible) return;
        Refresh();
        if (_wantsFight) OnFightClick();
    }

    void OnFightClick()
    {
        if (_isLoading) _wantsFight = true;
        else if (IsDeckComplete) Fight();
        else ShowInsertHint(Manager.StrCfg.DeckNotEnough);
    }

    /// <summary>Tells the player that an incomplete deck isn't kept.</summary>
    void DropUnsavedChanges()
    {
        if (CardInDeck.ToHashSet().SetEquals(_savedDeck)) return;
        CardInDeck = [.. _savedDeck];
        FlyTip.Refuse(Manager.StrCfg.DeckNotSaved);
    }

    /// <summary>Saves the deck if it is complete.</summary>
    protected async CoroutineTask SaveIfComplete()
    {
        if (!IsDeckComplete) return;
        _savedDeck = [.. CardInDeck];
        await SaveDeck([.. CardInDeck]);
    }

    /// <summary>Redraws the deck and the list, staying on the page while it exists.</summary>
    public void Refresh()
    {
        var cards = Manager.CardCfgs;
        var deck = CardInDeck.Select(id => cards[id]!).OrderBy(card => card.Price).ThenBy(card => card.Id).ToList();
        _deckAnalyseInfo = deck.Aggregate(default(DeckAnalyseInfo), (sum, card) => sum.With(card));
        _cardOutDeck = [.. cards.Table.Where(card => Player.Current.Card.OwnsCard(card.Id) && !CardInDeck.Contains(card.Id))];

        var limit = DeckLimitCfg;
        RefreshSlots(deck, CardType.Vanguard, 0, limit.VanguardNum);
        RefreshSlots(deck, CardType.Guard, limit.VanguardNum, limit.GuardNum);
        _summaryText.Text = string.Format(Manager.StrCfg.DeckSummary, deck.Count, limit.Size, _deckAnalyseInfo.ApCost, limit.ApCost);
        _freeSlotHint.IsActive = !IsDeckComplete;
        RefreshCardSelecting();
        ShowPage(_pageIndex);
    }

    void RefreshSlots(List<CardCfg> deck, CardType type, int firstSlot, int slotCount)
    {
        var ofType = deck.FindAll(card => card.Type == type);
        for (int i = 0; i < slotCount; i++)
        {
            var slot = _freelList.Used[firstSlot + i];
            if (i < ofType.Count) slot.DisplayCard(ofType[i].Id);
            else slot.DisplaySlot(type);
        }
    }

    void RefreshCardSelecting() =>
        _cardSelecting = [.. _cardOutDeck.Where(PassesFilters).OrderBy(card => card.Property).ThenBy(card => card.Id)];

    bool PassesFilters(CardCfg card) =>
        (_leftSelectIndex == 0 || (int)card.Type == _leftSelectIndex - 1)
        && (_rightSelectIndex == _rightToggles.Length - 1 || card.Price == _rightSelectIndex + 1);

    void ShowPage(int page)
    {
        _pageIndex = Math.Clamp(page, 0, PageCount - 1);
        for (int i = 0; i < _cardItems.Length; i++)
        {
            if (_cardSelecting.ElementAtOrDefault(_pageIndex * _containerCapacity + i) is { } card) _cardItems[i].Display(card.Id, false);
            else _cardItems[i].Hide();
        }
        _emptyHint.IsActive = _cardSelecting.Count == 0;
        _leftArrowBtn.Interactable = _pageIndex > 0;
        _rightArrowBtn.Interactable = _pageIndex < PageCount - 1;
        _pageText.Text = $"{_pageIndex + 1}/{PageCount}";
    }

    /// <summary>Adds the item's card, or shows why it doesn't fit.</summary>
    public virtual void AddDeck(CardEditItem cardItem)
    {
        int cardId = cardItem.ShowCardId;
        if (CardInDeck.Contains(cardId) || !IsCanInsertDeck(cardId)) return;
        CardInDeck.Add(cardId);
        AudioManager.Play(AudioChannelType.Foreground, "sound_pile_in").Rewind();
        Refresh();
        _freelList.Used.First(slot => slot.Interactable && slot.LastShowId == cardId).Bounce();
        _ = SaveIfComplete();
    }

    public virtual void RemoveDeck(DeckEditItem deckItem)
    {
        if (!CardInDeck.Remove(deckItem.LastShowId)) return;
        AudioManager.Play(AudioChannelType.Foreground, "sound_pile_out").Rewind();
        Refresh();
    }

    /// <summary>Shows the reason when it returns false.</summary>
    public bool IsCanInsertDeck(int cardId)
    {
        var texts = Manager.StrCfg;
        string? refusal = DeckLimitCfg.CheckInsert(_deckAnalyseInfo, Manager.CardCfgs[cardId]!) switch
        {
            DeckRefusal.VanguardsFull => texts.InsertVanguardFull,
            DeckRefusal.GuardsFull => texts.InsertGuardFull,
            DeckRefusal.TooCostly => string.Format(texts.InsertApFull, DeckLimitCfg.ApCost),
            _ => null,
        };
        if (refusal is not null) ShowInsertHint(refusal);
        return refusal is null;
    }

    public void ShowInsertHint(string content)
    {
        var bubble = _insertHintText.Object.Parent!;
        _insertHintText.Text = content;
        bubble.IsActive = true;
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_refuse");
        _hintTimer.Stop();
        this.AddTimer(_hintDuration, () => bubble.IsActive = false, valueRef: _hintTimer);
    }
}
