namespace Kelvarin.Game;

/// <summary>Shows the card that a pool promises, or all cards in it.</summary>
public sealed partial class PreviewPanel : Widget, IKeyLayer
{
    [Stored] Button _confirmBtn;
    [Stored] ListView _scrollView;
    [Stored] Image _previewImg;

    List<PoolCard> _cards = [];

    protected override void OnCreate()
    {
        _scrollView.Begin<PreviewItem>(0, (item, index) => item.Display(_cards[index]));
        _confirmBtn.Clicked.Add(Hide);
    }

    void Open(bool isList)
    {
        Object.MoveToFront();
        Show();
        _scrollView.Object.IsActive = isList;
        _previewImg.Object.IsActive = !isList;
    }

    public void Show(CertainlyCard card)
    {
        Open(isList: false);
        _previewImg.Sprite = card.EntityImg.LoadSprite(AssetRoot);
    }

    public void Show(List<PoolCard> cards)
    {
        Open(isList: true);
        _cards = cards;
        _scrollView.SetCount(cards.Count);
        _scrollView.Refresh();
    }
}

/// <summary>One card of a pool.</summary>
public sealed partial class PreviewItem : Widget
{
    [Stored] Image EntityImg;
    [Stored] Label Desc;

    public void Display(PoolCard card)
    {
        EntityImg.Sprite = card.EntityImg.LoadSprite(AssetRoot);
        Desc.Text = card.Desc;
    }
}
