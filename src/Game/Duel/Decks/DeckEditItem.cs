namespace Kelvarin.Game;

/// <summary>One slot of the edited deck. A tap, or a drag onto the card list, takes its card out.</summary>
public sealed partial class DeckEditItem : Widget, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>What an empty slot shows, and what a filled one does.</summary>
    [Stored] SceneObject _emptyMask, _card;
    [Stored] Label _typeText, _nameText;
    [Stored] Image _apImage, _cardIcon;

    DeckEditPanel _panel = null!;
    Button _button = null!;

    /// <summary>The card that was last drawn in this slot.</summary>
    public int LastShowId { get; private set; }

    /// <summary>True while the slot holds a card.</summary>
    public bool Interactable => _button.Interactable;

    public void Initialize(DeckEditPanel deckEditPanel)
    {
        (_panel, _button) = (deckEditPanel, Get<Button>()!);
        _button.Clicked.Add(() => _panel.RemoveDeck(this));
    }

    public void DisplaySlot(CardType type)
    {
        SetFilled(false);
        Object.Name = "EmptySlot";
        Get<Image>()!.Sprite = Helper.getCfg<DuelCfg>(AssetRoot).DeckEditBkgs[(int)type].LoadSprite(AssetRoot);
        _typeText.Text = Upright(Helper.getCfg<DragonShareCfg>(AssetRoot).CardTypes[(int)type]);
    }

    /// <summary>The background stays that of the slot's type.</summary>
    public void DisplayCard(int cardId)
    {
        SetFilled(true);
        LastShowId = cardId;
        Object.Name = $"Slot{cardId}";
        var card = Helper.getCfg<CardCfgs>(AssetRoot)[cardId]!;
        var skin = Helper.getCfg<CardSkinCfgs>(AssetRoot)[Player.Current.Card.GetCardSKin(cardId)];
        _apImage.Sprite = Helper.getCfg<NumberCfg>(AssetRoot).SmallSizedNumbers[card.Price].LoadSprite(AssetRoot);
        _nameText.Text = Upright(card.Name);
        _cardIcon.Sprite = skin.BoardIcon.LoadSprite(AssetRoot);
    }

    /// <summary>Shows where a card has just landed.</summary>
    public void Bounce()
    {
        _card.Transform.KillTweens();
        _card.Transform.LocalScale = new(1.3f, 1.3f, 1);
        _card.Transform.ScaleTo(1, 0.25f).Ease(Ease.OutBack);
    }

    void SetFilled(bool isFilled)
    {
        _emptyMask.IsActive = !isFilled;
        _card.IsActive = _button.Interactable = isFilled;
    }

    static string Upright(string text) => string.Join('\n', text.EnumerateRunes());

    public void OnBeginDrag(PointerEvent e)
    {
        if (Interactable) CardEditDragItem.Instance.Show(LastShowId);
        OnDrag(e);
    }

    public void OnDrag(PointerEvent e)
    {
        if (Interactable) CardEditDragItem.Instance.UpdatePosition(e);
    }

    public void OnEndDrag(PointerEvent e)
    {
        CardEditDragItem.HideIfShown();
        if (!e.IsCancelled && Interactable && _panel.CardRect.ContainsScreenPoint(e.Position)) _panel.RemoveDeck(this);
    }
}
