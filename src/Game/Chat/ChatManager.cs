using System.Globalization;
using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The window of the chat app: a title bar, four tabs, and the screens that they open. Those are frames of their own; while one is on
/// top, the window stays visible behind it and only the tab bar and its page are hidden.
/// </summary>
[WindowOf(AppType.Chat)]
public sealed partial class ChatManager : AppWindow
{
    const float UnselectedTabAlpha = 0.5f;

    [Stored] public TabBar MenuBar;
    [Stored] public ContactsPanel ContactsPanel;
    [Stored] public RecentContact RecentContact;
    [Stored] ChatTitleArea _titleArea;
    [Stored] SceneObject _chatNoticeIcon, _screenParent, _chatNpcPanelParent, _illustratedPanelParent;
    [Stored] Color _selectedTabColor = Color.White;

    /// <summary>The window, or <c>null</c> while it doesn't exist.</summary>
    public static ChatManager? Instance { get => _instance.Value.Live(); private set => _instance.Value = value; }
    static readonly WorldLocal<ChatManager?> _instance = new();

    /// <summary>The window, for its own pages; throws while it doesn't exist.</summary>
    public static ChatManager Current => Instance ?? throw new InvalidOperationException("the chat app is not open");

    public ChatTitleArea TitleArea => _titleArea;

    /// <summary>Holds the screens that cover the tabs. Each is created on first use, so that the window opens quickly.</summary>
    public SceneObject ScreenParent => _screenParent;

    public FriendChatPanel FriendChatPanel => field ??= this.Instantiate<FriendChatPanel>(_screenParent);
    public RoomChatPanel RoomChatPanel => field ??= this.Instantiate<RoomChatPanel>(_screenParent);
    public ChatNotification Notification => field ??= this.Instantiate<ChatNotification>(_screenParent);
    public InviteFriends InviteFriendsPanel => field ??= this.Instantiate<InviteFriends>(_screenParent);

    /// <summary>The screen for talking with story characters, created on first use.</summary>
    public ChatNpcPanel ChatNpcPanel => field ??= this.Instantiate<ChatNpcPanel>(_chatNpcPanelParent);

    /// <summary>The help page, created on first use.</summary>
    public IllustratedStrategyPanel IllustratedStrategy => field ??= this.Instantiate<IllustratedStrategyPanel>(_illustratedPanelParent);

    public NpcCfgs NpcCfg => Helper.getCfg<NpcCfgs>(this);
    public HeadCfgs HeadConfig => Helper.getCfg<HeadCfgs>(this);
    public GroupHeadCfgs GroupHeadConfig => Helper.getCfg<GroupHeadCfgs>(this);
    public HeadFrameCfgs FrameCfg => Helper.getCfg<HeadFrameCfgs>(this);
    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);
    public ChatCfg ChatCfg => Helper.getCfg<ChatCfg>(this);
    public ChatEmojiCfgs EmojiCfgs => Helper.getCfg<ChatEmojiCfgs>(this);

    /// <summary>The title area handles its own back button, because screens may replace what it does.</summary>
    protected override Button? BackButton => null;

    protected override Color BarColor => ChatCfg.FixedLayerColor;

    public override void Initialize()
    {
        MenuBar.OnSelected = tab => PaintTab(tab, _selectedTabColor);
        MenuBar.OnUnSelected = tab => PaintTab(tab, Color.White.WithAlpha(UnselectedTabAlpha));
        _titleArea.AddBackCallback(FrameStack.Backrack);
    }

    public override void OnRefresh(App app) => ShowMenuBar(show: true, refreshDefault: true);

    public override void OnPause() => MenuBar.Hide();

    public override void OnResume()
    {
        CanvasHelper.SetFixedLayerColor(ChatCfg.FixedLayerColor);
        MenuBar.Show();
        RefreshNotice();
    }

    public void ShowMenuBar(bool show, bool refreshDefault)
    {
        if (refreshDefault) MenuBar.RefreshDefault();
        MenuBar.Object.IsActive = show;
    }

    /// <summary>The time of day for the last 24 hours, otherwise the date.</summary>
    /// <param name="time">Server seconds.</param>
    public string GetTime(long time)
    {
        bool isRecent = Gate.ServerTime - time <= TimeSpan.SecondsPerDay;
        return TimerManager.GetDateTime(time).ToString(isRecent ? "HH:mm" : "MM-dd", CultureInfo.InvariantCulture);
    }

    public Sprite GetHeadSprite(int headId) => HeadSprites.Head(headId, this);
    public Sprite GetGroupHeadSprite(int headId) => HeadSprites.GroupHead(headId, this);
    public Sprite GetFrameSprite(int frameId) => HeadSprites.Frame(frameId, this);

    public void RefreshNotice() => _chatNoticeIcon.IsActive = Notifier.CheckNotice((int)AppType.Chat);

    protected override void OnWake()
    {
        base.OnWake();
        Instance = this;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Notifier.NoticeChanged += OnNoticeChanged;
        RefreshNotice();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Notifier.NoticeChanged -= OnNoticeChanged;
        MenuBar.LastSelected?.Widget.Live()?.Hide();
        MenuBar.Clear();
    }

    void OnNoticeChanged(AppType app, bool hasNotice) => RefreshNotice();

    static void PaintTab(TabItem tab, Color color)
    {
        tab.TargetGraphic.Live()?.Color = color;
        tab.Caption.Live()?.Color = color;
    }
}
