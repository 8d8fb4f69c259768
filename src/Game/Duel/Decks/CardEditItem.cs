namespace Kelvarin.Game;

/// <summary>A card in the skin that it wears. In a deck editor a tap enlarges it and a drag adds it to the deck.</summary>
public sealed partial class CardEditItem : CardFace, IPointerClick, IBeginDrag, IDrag, IEndDrag
{
    [Stored] Image _newSign;

    public int ShowCardId { get; private set; }
    public int ShowSkinId { get; private set; }

    /// <summary>Null where the card is only shown.</summary>
    public DeckEditPanel? Panel { get; set; }

    public void Display(int cardId, bool isNew)
    {
        (ShowCardId, ShowSkinId) = (cardId, Player.Current.Card.GetCardSKin(cardId));
        Object.Name = $"Card{cardId}";
        Draw(ShowCardId, ShowSkinId);
        _newSign.Object.IsActive = isNew;
    }

    /// <summary>Changes only what is shown.</summary>
    public void DressUpSkin(int skinId)
    {
        ShowSkinId = skinId;
        DrawSkin(skinId);
    }

    public void OnPointerClick(PointerEvent e) => Panel?.DeckViewCardPanel.Display(ShowCardId);

    public void OnBeginDrag(PointerEvent e)
    {
        if (Panel is not null) CardEditDragItem.Instance.Show(ShowCardId);
        OnDrag(e);
    }

    public void OnDrag(PointerEvent e)
    {
        if (Panel is not null) CardEditDragItem.Instance.UpdatePosition(e);
    }

    public void OnEndDrag(PointerEvent e)
    {
        CardEditDragItem.HideIfShown();
        if (!e.IsCancelled && Panel is not null && Panel.DeckRect.ContainsScreenPoint(e.Position)) Panel.AddDeck(this);
    }
}
