namespace Kelvarin.Game;

/// <summary>Shows one card large over a deck editor, until a tap.</summary>
[Child<RectTransform>(0)]
public sealed partial class DeckViewCardPanel : Widget, IPointerClick
{
    const int _skillDescFontSize = 30;

    CardNormalItem _cardItem = null!;

    protected override void OnWake()
    {
        _cardItem = this.Instantiate<CardNormalItem>(Object.Child(0));
        _cardItem.SetSkillDescFontSize(_skillDescFontSize);
    }

    public void Display(int cardId)
    {
        Show();
        _cardItem.Display(cardId, Player.Current.Card.GetCardSKin(cardId));
    }

    public void OnPointerClick(PointerEvent e) => Hide();
}
