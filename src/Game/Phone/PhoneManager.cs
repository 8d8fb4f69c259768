using NetMsg.App;

namespace Kelvarin.Game;

/// <summary>
/// The phone app's window: dialler, contacts and call log. The screens of a call belong to it too, but lie over everything that was open.
/// </summary>
[WindowOf(AppType.Phone)]
public sealed partial class PhoneManager : AppWindow, INotifierEventListener
{
    const float UnselectedTabAlpha = 0.5f;

    [Stored] public DialPanel DialPanel;
    [Stored] public SceneObject MainPanel;
    [Stored] public Label PlayerName, Phone;
    [Stored] public Button RetureBt;
    [Stored] public TabBar PhoneTabBar;
    [Stored] Color _selectedTabColor = Color.White;

    /// <summary>Created for the first call, since they hold most of the app's pictures.</summary>
    [Stored] LazyWidget _callScreens;

    /// <summary>The window, or <c>null</c> while it doesn't exist.</summary>
    public static PhoneManager? Instance { get => _instance.Value.Live(); private set => _instance.Value = value; }
    static readonly WorldLocal<PhoneManager?> _instance = new();

    /// <summary>The window, for its own pages; throws while it doesn't exist.</summary>
    public static PhoneManager Current => Instance ?? throw new InvalidOperationException("the phone app is not open");

    public OnThePhonePanel OnThePhonePanel => _callScreens.Value.GetInChildren<OnThePhonePanel>()!;
    public CallingWithPlayerPanel CallingWithPlayerPanel => OnThePhonePanel.PlayerDialog;

    public PhoneCfg PhoneCfg => Helper.getCfg<PhoneCfg>(this);
    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);
    public NpcCfgs NpcCfgs => Helper.getCfg<NpcCfgs>(this);

    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    protected override Button BackButton => RetureBt;
    protected override Color BarColor => PhoneCfg.FixedLayerColor;

    public override void Initialize()
    {
        Instance = this;
        PhoneTabBar.OnSelected = tab => PaintTab(tab, _selectedTabColor);
        PhoneTabBar.OnUnSelected = tab => PaintTab(tab, Color.White.WithAlpha(UnselectedTabAlpha));
    }

    public override void OnRefresh(App app)
    {
        Phone.Text = $"{Player.Current.PlayerId}";
        RefreshName();
        // Selecting the dialler again would clear a number that has just been put into it.
        if (!DialPanel.IsVisible) PhoneTabBar.RefreshDefault();
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsVisible && e is PlayerInfoUpdateEvent update && update.PlayerId == Player.Current.PlayerId) RefreshName();
    }

    public override void OnPause() => MainPanel.IsActive = false;

    /// <summary>Takes back the screens of a call, which is over.</summary>
    public override void OnResume()
    {
        CanvasHelper.SetFixedLayerColor(PhoneCfg.FixedLayerColor);
        _callScreens.Object.SetParent(Object);
        MainPanel.IsActive = true;
    }

    /// <summary>Lifts the screens of a call over everything that is open, boxes too.</summary>
    public void RaiseCall()
    {
        _callScreens.Object.SetParent(CanvasHelper.Instanse!.DisplayArea.Object);
        _callScreens.Object.MoveToFront();
    }

    /// <summary>Puts a number into the dialler.</summary>
    public void ShowPhoneNumber(string number) => DialPanel.ShowNumber(number);

    public Sprite GetHeadSprite(int headId) => HeadSprites.Head(headId, this);
    public Sprite GetFrameSprite(int frameId) => HeadSprites.Frame(frameId, this);

    protected override void OnDisable()
    {
        base.OnDisable();
        PhoneTabBar.LastSelected?.Widget.Live()?.Hide();
        PhoneTabBar.Clear();
        MainPanel.IsActive = true;
    }

    void RefreshName() => PlayerName.Text = DynamicCaches.GetPlayerCache(Player.Current.PlayerId).Name;

    static void PaintTab(TabItem tab, Color color)
    {
        tab.TargetGraphic.Live()?.Color = color;
        tab.Caption.Live()?.Color = color;
    }
}
