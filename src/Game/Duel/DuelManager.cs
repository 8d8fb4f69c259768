using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The duel app's window, which fills the scene "duel". Its pages and panels reach each other through it.</summary>
public sealed partial class DuelManager : AssetRepeaterWindow, IMessageListener
{
    const float UnselectedTabAlpha = 0.5f;

    static readonly WorldLocal<DuelManager?> _instance = new();

    [Stored] TabBar _duelTabBar;
    [Stored] TabItem _matchTab, _diaryTab;
    [Stored] Button _backBtn;
    [Stored] Label _titleText;
    [Stored, Sound] string _music = "";
    [Stored] GalleryPanel _galleryPanel;
    [Stored] public DuelMatch DuelMatchPanel;
    [Stored] public InspectCardPanel InspectCardPanel;
    [Stored] public SportPanel SportPanel;
    [Stored] public RankPanel RankPanel;
    [Stored] public TutorialPanel TutorialPanel;
    [Stored] public FriendlyMatchPanel FriendlyMatchPanel;
    [Stored] public TutoRewardPanel ViewCardPanel;
    [Stored] public DuelMessageBox MessageBox;

    CardNormalItem? _cardItem;
    string _pageTitle = "";

    /// <summary>Null outside the scene.</summary>
    public static DuelManager? Instance => _instance.Value.Live();

    /// <summary>The window, for the screens inside it.</summary>
    public static DuelManager Current => Instance ?? throw new InvalidOperationException("the duel scene isn't loaded");

    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Card;

    public DuelCfg DuelCfg => Helper.getCfg<DuelCfg>(AssetRoot);
    public StringCfg StrCfg => Helper.getCfg<StringCfg>(AssetRoot);
    public CardCfgs CardCfgs => Helper.getCfg<CardCfgs>(AssetRoot);
    public CardSkinCfgs CardSkinCfgs => Helper.getCfg<CardSkinCfgs>(AssetRoot);
    public MailableCardCfgs MailableCfgs => Helper.getCfg<MailableCardCfgs>(AssetRoot);
    public HeadCfgs HeadCfgs => Helper.getCfg<HeadCfgs>(AssetRoot);

    /// <summary>The face that <see cref="InspectCardPanel"/> shows; it is created on first use.</summary>
    public CardNormalItem LazyCardItem => _cardItem ??= this.Instantiate<CardNormalItem>(Object);

    public void SetTitleText(string content) => _titleText.Text = content;

    protected override void OnCreate()
    {
        _instance.Value = this;
        _backBtn.Clicked.Add(FrameStack.Backrack);
        _duelTabBar.OnSelected = tab => Highlight(tab, isSelected: true);
        _duelTabBar.OnUnSelected = tab => Highlight(tab, isSelected: false);
    }

    protected override void OnWake()
    {
        // A preview has no player, and every page needs one.
        if (Player.Instance is null) return;
        AudioManager.PlayNoWait(AudioChannelType.Background, _music, isLoop: true);
        _galleryPanel.RefreshYellowDot();
        _duelTabBar.Show();
        _duelTabBar.NotifySelected(LoadScene.LastScene == LoadScene.Diary.Scene() ? _diaryTab : _matchTab);
    }

    /// <summary>The album can't listen: it sleeps until it is first opened, but its tab has a mark.</summary>
    public void Dispatch(ModuleEnum module, uint tag, IUnPackable message)
    {
        if (message is GetSkinInfoP) _galleryPanel.OnDrawsArrived();
    }

    static void Highlight(TabItem tab, bool isSelected)
    {
        tab.Object.GetInChildren<CanvasGroup>()!.Alpha = isSelected ? 1 : UnselectedTabAlpha;
        tab.TargetGraphic!.IsEnabled = isSelected;
    }

    /// <summary>The window stays visible under its panels, which borrow the title.</summary>
    public override void OnPause() => _pageTitle = _titleText.Text;

    public override void OnResume() => SetTitleText(_pageTitle);

    public override void OnBackrack()
    {
        base.OnBackrack();
        LoadScene.Load(LoadScene.MainScene);
    }
}
