using NetMsg.Card;
using NetMsg.Journal;
using Script.UI.Diary;

namespace Kelvarin.Game;

/// <summary>The story tab: a shelf of diaries. The player tears two seals to buy one, and enters it at one of its places.</summary>
public sealed partial class DiaryPanel : Widget, IMessageListener
{
    /// <summary>The picture of a place that is still locked.</summary>
    const string DefaultImg = "diary_point_closed";

    static readonly Vector2 _coverPlace = new(0, 66);

    [Stored] public RectTransform NoDiary, DiaryFace, DiaryInfo;
    [Stored] public Image DiaryBackground, isRead;

    /// <summary>The seals for the phone's level and for the price.</summary>
    [Stored] public SceneObject SystemBar, DuelBar;
    [Stored] public Label SystemLv, DuelCoin, PageIndex, ChapterName, HasDuelCoin;
    [Stored] public Button LaskDiary, NextDiary, VideoBtn, FirstPage, LastPage, NestPage, PrePage, CloseDiary;
    [Stored, Child<Label>(0)] public Button ReadDiary;
    [Stored] public RectTransform _PageBoxRT, TransferContent;

    /// <summary>The window's title bar and its tabs, which make room for an open diary.</summary>
    [Stored] public SceneObject _Banner, _MenUbar;
    [Stored] VideoPlayer _videoPlayer;

    FreeUsedList<TransferPointItem> _leftItems = null!, _rightItems = null!;
    int _currentDiaryId = 1, _currentChapterId = 1;
    Journal.Diary? _currentDiary;
    bool _tearSystemLevel, _tearGold;

    public ModuleEnum ModuleEnum => ModuleEnum.Journal | ModuleEnum.Card;

    static DuelManager Manager => DuelManager.Current;
    DiaryCfgs Cfgs => Helper.getCfg<DiaryCfgs>(AssetRoot);
    DiaryCfg Cfg => Cfgs[_currentDiaryId]!;
    CanvasGroup Cover => DiaryFace.Get<CanvasGroup>()!;

    protected override void OnCreate()
    {
        _leftItems = new(this, () => "TransferPointLeftItem".LoadGameObject(AssetRoot).Copy().Get<TransferPointItem>()!);
        _rightItems = new(this, () => "TransferPointRightItem".LoadGameObject(AssetRoot).Copy().Get<TransferPointItem>()!);

        SystemBar.Get<Button>()!.Clicked.Add(TearSystemLevel);
        DuelBar.Get<Button>()!.Clicked.Add(TearDualCoin);
        LaskDiary.Clicked.Add(MoveLastDiary);
        NextDiary.Clicked.Add(MoveNextDiary);
        VideoBtn.Clicked.Add(PlayEnterCg);
        ReadDiary.Clicked.Add(ReadCurrentDiary);
        FirstPage.Clicked.Add(GoFirstChapter);
        LastPage.Clicked.Add(GoLastChapter);
        NestPage.Clicked.Add(MoveNextChapter);
        PrePage.Clicked.Add(MovePreChapter);
        CloseDiary.Clicked.Add(OnCloseDiary);
    }

    public override void Show()
    {
        base.Show();
        Manager.SetTitleText(Cfgs.Strings.DuelDiary);
        // The cover comes with its seals or its buttons, when the server has said which.
        NoDiary.Object.IsActive = DiaryFace.Object.IsActive = DiaryInfo.Object.IsActive = false;
        RefreshDiary(_currentDiaryId);
    }

    public override void Hide()
    {
        // A cover that is still opening would take the tabs away from the next page.
        this.KillTweens();
        PutCoverBack();
        base.Hide();
    }

    /// <summary>The server refused a purchase, or the console has changed something.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (!IsVisible || !DiaryFace.Object.IsActive) return;
        if (message is GetCardsInfoP cards) HasDuelCoin.Text = $"{cards.Gold}";
        else if (message is GetJournalP && _currentDiary is not null) RefreshDiary(_currentDiaryId);
    }

    void ShowCover(bool isCover) => (NoDiary.Object.IsActive, DiaryFace.Object.IsActive) = (!isCover, isCover);

    public async void RefreshDiary(int diaryId)
    {
        var refresh = this.BeginRefresh();
        HasDuelCoin.Text = $"{await Player.Current.Card.GetDuelCoin().While(refresh)}";
        if (Cfgs[diaryId] is not { } cfg)
        {
            ShowCover(false);
            return;
        }
        _currentDiaryId = diaryId;
        _currentDiary = await Player.Current.Journal.GetDiary(diaryId).While(refresh);
        ShowCover(true);
        DiaryFace.Get<Image>()!.Sprite = cfg.Cover.LoadSprite(AssetRoot);
        if (_currentDiary is null) ShowSeals(cfg);
        else
        {
            _currentChapterId = 1;
            _tearSystemLevel = _tearGold = true;
            // The last seal may still be flying off.
            foreach (var seal in (SceneObject[])[SystemBar, DuelBar])
                if (!seal.Get<SealItemAnim>()!.IsTweening) seal.IsActive = false;
        }
        bool isBought = _currentDiary is not null, isRead = _currentDiary is { } diary && IsRead(diary);
        this.isRead.Object.IsActive = isRead;
        ReadDiary.Object.IsActive = isBought;
        VideoBtn.Object.IsActive = isBought && File.Exists(cfg.EnterCg.GetVideoPath());
        var texts = Cfgs.Strings;
        ReadDiary.GetChildComponent<Label>(0)!.Text = !isBought ? texts.DiaryNull : isRead ? texts.ReadedDiary : texts.ReadDiary;
    }

    /// <summary>The diary with a save on this machine follows that, because it can also be played without a login.</summary>
    static bool IsRead(Journal.Diary diary) =>
        diary.DiaryId == DiaryPersistent.DiaryId ? DiaryPersistent.Instance.IsCompleted() : diary.Readed;

    void ShowSeals(DiaryCfg cfg)
    {
        _tearSystemLevel = _tearGold = false;
        SystemBar.Get<SealItemAnim>()!.Restore();
        DuelBar.Get<SealItemAnim>()!.Restore();
        SystemLv.Text = string.Format(Cfgs.Strings.LevelFormat, cfg.SystemLevel);
        DuelCoin.Text = $"{cfg.Gold}";
    }

    public void MoveNextDiary()
    {
        if (_currentDiaryId < Cfgs.Length) RefreshDiary(_currentDiaryId + 1);
        else
        {
            FlyTip.Refuse(Cfgs.Strings.NoMoreDiary);
            ShowCover(false);
        }
    }

    public void MoveLastDiary()
    {
        ShowCover(true);
        if (_currentDiaryId > 1) RefreshDiary(_currentDiaryId - 1);
    }

    public void PlayEnterCg() => Cinema.Of(_videoPlayer).Play(Cfg.EnterCg.GetVideoPath());

    public void TearSystemLevel()
    {
        if (_tearSystemLevel) return;
        if (Player.Current.AppSets.SystemLevel < Cfg.SystemLevel)
        {
            FlyTip.Refuse(Cfgs.Strings.LevelLimit);
            return;
        }
        _tearSystemLevel = true;
        Tear(SystemBar);
    }

    public async void TearDualCoin()
    {
        int coins = await Player.Current.Card.GetDuelCoin().While(this);
        if (_tearGold) return;
        if (coins < Cfg.Gold)
        {
            FlyTip.Refuse(Cfgs.Strings.GoldLimit);
            return;
        }
        _tearGold = true;
        Tear(DuelBar);
    }

    void Tear(SceneObject seal)
    {
        AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_tear");
        seal.Get<SealItemAnim>()!.StartAnim();
        CheckTear(_currentDiaryId);
    }

    /// <summary>Buys the diary once both seals are torn.</summary>
    public void CheckTear(int diaryId)
    {
        if (_tearSystemLevel && _tearGold) BuyDiary(diaryId);
    }

    void BuyDiary(int diaryId)
    {
        // Something else may have taken the coins since that seal was torn.
        if (!Player.Current.Card.CheckDeductDuelCoin(Cfgs[diaryId]!.Gold)) FlyTip.Refuse(Cfgs.Strings.GoldLimit);
        else Player.Current.Journal.BuyDiary(diaryId);
        RefreshDiary(diaryId);
    }

    public async void ReadCurrentDiary()
    {
        if (!_tearSystemLevel || !_tearGold || _currentDiary is not { } diary)
        {
            FlyTip.Refuse(Cfgs.Strings.NeedTear);
            return;
        }
        if (IsRead(diary))
        {
            if (await Manager.MessageBox.DisplayDiaryReread(_currentDiaryId) != MessageBoxButton.Ok) return;
            diary.ReReadDiary();
            DiaryPersistent.Instance.ReStart();
            RefreshDiary(_currentDiaryId);
        }
        OpenCover();
    }

    void OpenCover()
    {
        Cover.BlocksRaycasts = false;
        ReadDiary.Object.Rect!.Shake(new(8), 0.2f, perSecond: 1, randomness: 0);
        this.Sequence()
            .Insert(0.2f, DiaryFace.MoveTo(new(0, 200), 0.2f))
            .Insert(0.2f, DiaryFace.ScaleTo(1.2f, 0.2f))
            .Insert(0.2f, Cover.FadeTo(0.5f, 0.3f))
            .Insert(0.5f, DiaryFace.MoveTo(new(-1000, -1200), 0.3f))
            .Insert(0.5f, Cover.FadeTo(0, 0.4f))
            .Insert(0.9f, () =>
            {
                _currentChapterId = 1;
                ShowCurrentChapter();
                PutCoverBack();
            });
    }

    void PutCoverBack()
    {
        DiaryFace.AnchoredPosition = _coverPlace;
        DiaryFace.LocalScale = Vector3.One;
        (Cover.Alpha, Cover.BlocksRaycasts) = (1, true);
    }

    /// <summary>Shows the chapter's page; also called while a page turns.</summary>
    public async void ShowCurrentChapter()
    {
        if (_currentChapterId > Cfg.ChapterCount || _currentDiary is not { } diary) return;
        var cfg = Cfg.GetChapter(_currentChapterId);
        NoDiary.Object.IsActive = DiaryFace.Object.IsActive = false;
        DiaryInfo.Object.IsActive = true;
        PageIndex.Text = $"{_currentChapterId + 1}";
        ChapterName.Text = cfg.Titile;
        FirstPage.Object.IsActive = PrePage.Object.IsActive = _currentChapterId > 1;
        LastPage.Object.IsActive = NestPage.Object.IsActive = _currentChapterId < Cfg.ChapterCount;
        DiaryBackground.Sprite = Cfg.Cover.LoadSprite(AssetRoot);
        ShowWindowBars(false);

        _leftItems.Recycle();
        _rightItems.Recycle();
        var chapter = await diary.GetChapter(cfg.Id).While(this.BeginRefresh());
        foreach (var point in cfg.Transports)
        {
            var item = (point.Id % 2 == 1 ? _leftItems : _rightItems).Alloc(TransferContent.Object);
            if (chapter.IsTransportOpened(point.Id))
                item.Display(GetDiaryDuelImage(point.Preview), point.Describe, () => EnterDiary(point.Id));
            else item.Display(GetDiaryDuelImage(DefaultImg), "", null);
        }
    }

    void ShowWindowBars(bool isShown)
    {
        _Banner.IsActive = isShown;
        _MenUbar.Transform.LocalScale = new(1, isShown ? 1 : 0, 1);
    }

    /// <summary>Null for an empty name.</summary>
    Sprite? GetDiaryDuelImage(string path) => path == "" ? null : path.LoadSprite(AssetRoot);

    public void GoFirstChapter() => TurnTo(1);
    public void GoLastChapter() => TurnTo(Cfg.ChapterCount);

    public void MoveNextChapter()
    {
        if (_currentChapterId < Cfg.ChapterCount) TurnTo(_currentChapterId + 1);
    }

    public void MovePreChapter()
    {
        if (_currentChapterId > 1) TurnTo(_currentChapterId - 1);
    }

    void TurnTo(int chapterId)
    {
        _currentChapterId = chapterId;
        PageChangeAni();
    }

    void PageChangeAni() => this.Sequence()
        .Append(_PageBoxRT.MoveXTo(-1500, 0.3f).Ease(Ease.InOutQuart).OnComplete(() => _PageBoxRT.AnchoredPosition = new(1000, 0)))
        .Insert(0.3f, ShowCurrentChapter)
        .Insert(0.3f, _PageBoxRT.MoveXTo(0, 0.3f).Ease(Ease.InOutQuart));

    public void OnCloseDiary()
    {
        DiaryInfo.Object.IsActive = false;
        ShowWindowBars(true);
        RefreshDiary(_currentDiaryId);
        Cover.Alpha = 0;
        DiaryFace.LocalScale = new(4, 4, 1);
        DiaryFace.ScaleTo(1, 0.4f).Delay(0.1f);
        Cover.FadeTo(1, 0.4f).Delay(0.1f);
    }

    public void EnterDiary(int transportId) => DiaryScene.Open(Cfg, Cfg.GetChapter(_currentChapterId), transportId);
}
