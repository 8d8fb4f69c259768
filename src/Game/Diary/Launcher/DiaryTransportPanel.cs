using Script.UI.Diary;

namespace Script.UI.DiaryStandalone;

/// <summary>The launcher's second page: the places where the story can go on.</summary>
public partial class DiaryTransportPanel : MutexShowItem
{
    [Stored] ScrollView _scrollRect;
    [Stored] RectTransform _content;
    [Stored] Button _backBtn, _leftBtn, _rightBtn;

    GridLayoutGroup _gridLayout = null!;
    FreeUsedList<TransportPointItem> _freeUsedList = null!;

    static DiaryCfg Diary => DiaryLaunch.Instance!.DiaryCfgs[DiaryPersistent.DiaryId]!;

    protected override void OnWake()
    {
        base.OnWake();
        _freeUsedList = new(this, CreateTransportItem);
        _gridLayout = _content.Get<GridLayoutGroup>()!;
        // A 2x2 grid fills the view.
        _gridLayout.CellSize = (_scrollRect.Viewport ?? _scrollRect.RectTransform).Size / 2;
        _leftBtn.Clicked.Add(() => _scrollRect.ScrollXTo(0, 0.3f));
        _rightBtn.Clicked.Add(() => _scrollRect.ScrollXTo(1, 0.3f));
        _backBtn.Clicked.Add(() => DiaryLaunch.Instance!.ShowStartPanel());
    }

    public override void Show()
    {
        base.Show();
        var cfgs = DiaryLaunch.Instance!.DiaryCfgs;
        foreach (var point in Diary.GetChapter(DiaryPersistent.ChapterId).Transports)
        {
            var item = _freeUsedList.Alloc(_content.Object);
            if (DiaryPersistent.Instance.IsTransportOpened(point.Id))
                item.Display(point.Preview.LoadSprite(AssetRoot), point.Describe, point.PreviewAngle,
                    point.PreviewPos, () => EnterDiary(point.Id));
            else
                item.Display(cfgs.TransportCloseIcon.LoadSprite(AssetRoot), cfgs.TransportCloseDesc,
                    point.PreviewAngle, point.PreviewPos, null);
        }
        // There is nothing to scroll when all places fit in the view.
        _content.ForceLayout();
        _leftBtn.Object.IsActive = _rightBtn.Object.IsActive = _content.Width > _scrollRect.RectTransform.Width + 1;
    }

    public override void Hide()
    {
        base.Hide();
        _freeUsedList?.Recycle();
    }

    public TransportPointItem CreateTransportItem() => this.Instantiate<TransportPointItem>(null).Initialize(_gridLayout.CellSize);

    public void EnterDiary(int transportId) => DiaryScene.Open(Diary, Diary.GetChapter(DiaryPersistent.ChapterId), transportId);
}
