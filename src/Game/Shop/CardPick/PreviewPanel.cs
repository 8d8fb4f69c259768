namespace Kelvarin.Game;

/// <summary>Shows the card that a pool promises, or all cards in it.</summary>
public sealed partial class PreviewPanel : Widget
{
    [Stored] Button _confirmBtn;
    [Stored] SceneObject _content, _scrollView;
    [Stored] Image _previewImg;

    FreeUsedList<PreviewItem> _freeList = null!;

    protected override void OnCreate()
    {
        _freeList = this.CreatePool<PreviewItem>();
        _confirmBtn.Clicked.Add(Hide);
    }

    protected override void OnEnable() => FrameStack.Block(this);

    void Open(bool isList)
    {
        Object.MoveToFront();
        Show();
        _scrollView.IsActive = isList;
        _previewImg.Object.IsActive = !isList;
        _freeList.Recycle();
    }

    public void Show(CertainlyCard card)
    {
        Open(isList: false);
        _previewImg.Sprite = card.EntityImg.LoadSprite(AssetRoot);
    }

    public void Show(List<PoolCard> cards)
    {
        Open(isList: true);
        foreach (var card in cards) _freeList.Alloc(_content).Display(card);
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
