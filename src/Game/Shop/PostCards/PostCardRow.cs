using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The cards of an order, side by side.</summary>
public sealed partial class PostCardRow : AssetNodeWidget
{
    readonly List<PostCardItem> _items = [];

    public void Display(IReadOnlyList<MailableCard> cards)
    {
        while (_items.Count < cards.Count) _items.Add(this.Instantiate<PostCardItem>(Object));
        foreach (var (i, item) in _items.Index())
        {
            if (i < cards.Count) item.Display(cards[i]);
            else item.Hide();
        }
    }
}
