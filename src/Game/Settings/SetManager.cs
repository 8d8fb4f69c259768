using NetMsg.App;
using NetMsg.Setting;

namespace Kelvarin.Game;

/// <summary>The settings app: the player's card, the head frames, and the entries to its other pages.</summary>
[WindowOf(AppType.SIMSet, IsQuick = true)]
public partial class SetManager : AppWindow, INotifierEventListener
{
    static readonly WorldLocal<SetManager?> _instance = new();

    [Stored] Label _titleText, _nameText, _idText;
    [Stored] Image _headIcon, _frame;
    [Stored] Button _backBtn, _changeNameBtn, _changeheadBtn, _quitBtn, _mailBtn, _giftBtn, _systemSettingsBtn, _themeBtn;
    [Stored] SceneObject _mailTipObj;
    [Stored] HeadFramesWidget _headFramesWidget;
    [Stored] ChangeHeadPanel _changeHeadPanel;
    [Stored] SystemSettingsPanel _systemSettingsPanel;
    [Stored] ThemePanel _themePanel;
    [Stored] MailPanel _mailPanel;

    /// <summary>Null while the window doesn't exist.</summary>
    public static SetManager? Instance => _instance.Value.Live();

    public SetCfg SetCfg => Helper.getCfg<SetCfg>(this);
    public HeadCfgs HeadCfgs => Helper.getCfg<HeadCfgs>(this);
    public HeadFrameCfgs FrameCfgs => Helper.getCfg<HeadFrameCfgs>(this);
    public StringCfg StrCfgs => Helper.getCfg<StringCfg>(this);
    public MoneyCfg MoneyCfg => Helper.getCfg<MoneyCfg>(this);
    public AchievementCfgs AchiCfgs => Helper.getCfg<AchievementCfgs>(this);

    public NotifierEventType AttentionEvents => NotifierEventType.NewMailReceive | NotifierEventType.PlayerInfoUpdate;

    protected override Button BackButton => _backBtn;

    /// <summary>Part of the window, so that it doesn't lie over a call. It is destroyed a minute after it is closed.</summary>
    ChangeNameBox NameBox => field.Live() ?? (field = this.Instantiate<ChangeNameBox>(Object));

    public override void Initialize()
    {
        _instance.Value = this;
        _changeNameBtn.Clicked.Add(() => NameBox.Show());
        _changeheadBtn.Clicked.Add(_changeHeadPanel.Show);
        _mailBtn.Clicked.Add(_mailPanel.Show);
        _giftBtn.Clicked.Add(() => SimpleMsgBox.Instance.DisplayExchangeGiftCode(ExchangeGiftCode));
        _systemSettingsBtn.Clicked.Add(_systemSettingsPanel.Show);
        _themeBtn.Clicked.Add(_themePanel.Show);
        _quitBtn.Clicked.Add(OnQuitClick);
    }

    public override async CoroutineTask CheckSynchronized(App app)
    {
        Setting.RequestCard();
        await Player.Current.Setting.SynchronizedFrames();
    }

    public override void OnRefresh(App app)
    {
        _headFramesWidget.Show();
        RefreshPlayerInfo();
        ShowMainPage();
    }

    /// <summary>The window stays visible, because its pages lie inside it and share its title bar.</summary>
    public override void OnPause() => _systemSettingsBtn.Object.IsActive = false;

    public override void OnResume() => ShowMainPage();

    public void DispatchEvent(NotifierEvent e)
    {
        // A kicked player is gone while the window still stands.
        if (Player.Instance is not { } player) return;
        if (e is PlayerInfoUpdateEvent update && update.PlayerId == player.PlayerId) RefreshPlayerInfo();
        if (e.Type == NotifierEventType.NewMailReceive) _mailTipObj.IsActive = true;
    }

    public void SetTitle(string title) => _titleText.Text = title;

    public void RefreshPlayerInfo()
    {
        var card = Setting.Card;
        _headIcon.Sprite = GetHeadSprite(card.Head);
        _idText.Text = $"{Player.Current.PlayerId}";
        RefreshPlayerName(card.Name);
        RefreshPlayerFrameInfo(card.Frame);
        _headFramesWidget.Refresh();
    }

    public void RefreshPlayerName(string name) => _nameText.Text = name;

    public void RefreshPlayerFrameInfo(int frame) => _frame.Sprite = GetFrameSprite(frame);

    public Sprite GetHeadSprite(int headId) => HeadSprites.Head(headId, this);

    public Sprite GetPortraitSprite(int headId) => HeadCfgs[headId].Portrait.LoadSprite(this);

    public Sprite GetFrameSprite(int frameId) => HeadSprites.Frame(frameId, this);

    /// <summary>The model books the reward; the window only reports the result.</summary>
    public async void ExchangeGiftCode(string code)
    {
        var reply = await Player.Current.Setting.UseGiftCode(code).While(this);
        switch (reply.Result)
        {
            case UseGiftCodeResult.Success when reply.Reward is { } reward:
                _ = SimpleMsgBox.Instance.DisplayReward(reward.Type, RewardDisplay.Of(reward), isGift: true);
                break;
            case UseGiftCodeResult.AlreadyUsed: FlyTip.Refuse(StrCfgs.GiftCodeHasUsed); break;
            case UseGiftCodeResult.AccountUsed: FlyTip.Refuse(StrCfgs.GiftCodeAccountUsed); break;
            case UseGiftCodeResult.Invalid: FlyTip.Refuse(StrCfgs.GiftCodeInvalid); break;
            case UseGiftCodeResult.NoRoom: FlyTip.Refuse(StrCfgs.NoRoomForStamina); break;
        }
    }

    /// <summary>Logs out. Local data are written first, because closing the connection clears the player.</summary>
    public void OnQuitClick()
    {
        HomePage.Instance?.WriteSaveInfo();
        Player.Instance?.Persistent.Save();
        Gate.DoUnLogin();
        LoadScene.Load(LoadScene.Login);
    }

    void ShowMainPage()
    {
        SetTitle(StrCfgs.SetMain);
        _systemSettingsBtn.Object.IsActive = true;
        _mailTipObj.IsActive = Player.Instance is { Mail.HasUnreadMail: true };
    }
}
