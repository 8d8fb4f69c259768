using NetMsg.Gate;
using Script.AOT.JsonFormatters;
using Script.UI.Login.Bulletin;
using Script.UI.Login.Register;

namespace Script.UI.Login;

/// <summary>The credentials that the game server requires. A class rather than a record, so that no log prints the token.</summary>
public sealed class LoginRequireInfo
{
    public int GameId { get; init; }
    public int Time { get; init; }
    public string Account { get; init; } = "";
    public string Token { get; init; } = "";
}

/// <summary>
/// The login scene: from the account service to the game server, and on to the phone. One of its panels is seen at a time.
/// </summary>
public partial class AccountLogin : RadioGroup, INotifierEventListener
{
    static readonly WorldLocal<AccountLogin?> _instance = new();

    /// <summary>Hidden while a new player answers his questions.</summary>
    [Stored] public SceneObject Background;
    [Stored] LoginTolvane _loginTolvanePanel;
    [Stored] StartPanel _startPanel;

    /// <summary>The parent of the registration panel.</summary>
    [Stored] Transform _registerParent;
    [Stored] BulletinPanel _bulletinPanel;
    [Stored] Toggle _muteToggle;
    [Stored] Button _bulletinBtn, _leaveBtn;

    Lazy<LoginCfg> _loginCfg = null!;
    LoginRequireInfo _loginRequireInfo = new();
    CreateRolePanel? _createRolePanel;
    RegisterPanel? _registerPanel;

    public static AccountLogin? Instance => _instance.Value.Live();

    public LoginCfg LoginCfg => _loginCfg.Value;

    public NotifierEventType AttentionEvents => NotifierEventType.Lost | NotifierEventType.ConnectSuccess | NotifierEventType.ConnectFailed
        | NotifierEventType.PlayerInitFinish | NotifierEventType.NetRequestFailed;

    /// <summary>Created on first use.</summary>
    public RegisterPanel RegisterPanel
    {
        get
        {
            if (_registerPanel.Live() is { } there) return there;
            _registerPanel = this.Instantiate<RegisterPanel>(_registerParent.Object);
            _registerPanel.Initialize(_loginTolvanePanel);
            return _registerPanel;
        }
    }

    /// <summary>Created for each new role and destroyed when the player leaves it.</summary>
    public CreateRolePanel CreateRolePanel =>
        _createRolePanel.Live() ?? (_createRolePanel = this.Instantiate<CreateRolePanel>(Object));

    protected override void OnWake()
    {
        base.OnWake();
        _instance.Value = this;
        _loginCfg = Helper.lazyCfg<LoginCfg>(AssetRoot);
        // The previous player's sound settings don't apply to the next one, nor to the story, which has none.
        AudioManager.SetVolume(AudioChannelType.Background, 1);
        OnMuteChange(IsMuted);
        ShowLoginPanel();
        _muteToggle.IsOn = IsMuted;
        _muteToggle.ValueChanged.Add(OnMuteChange);
        _bulletinBtn.Clicked.Add(OnBulletinBtnClick);
        _leaveBtn.Clicked.Add(Leave);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        _instance.Value = null;
    }

    static bool IsMuted => Database.GetGameUtils(GameUtils.IsLoginBgmMute, false);

    public void ShowLoginPanel()
    {
        // In this order: no music begins while the television is still on.
        ShowRadioPanel(_loginTolvanePanel);
        PlayLoginMusic();
    }

    public void ShowRegisterPanel()
    {
        // The login form forgets it when it closes.
        string account = _loginTolvanePanel.TypedAccount;
        ShowRadioPanel(RegisterPanel);
        RegisterPanel.Begin(account);
    }

    public void ShowRadioPanel(IRadioItemable item) => NotifySelected(item);

    /// <summary>Called when the account service has accepted the login.</summary>
    public void ShowStartPanel(string account, LoginSuccess result)
    {
        _startPanel.SetInfo(result);
        _loginRequireInfo = new() { Account = account, GameId = result.Server!.GameId, Time = result.Time, Token = result.Token ?? "" };
        ShowRadioPanel(_startPanel);
    }

    /// <summary>Shows a message. The login panel returns when the player dismisses it, or after three seconds.</summary>
    public async void MessageShow(string text)
    {
        await MessageBox.Refuse(text, 3);
        if (!IsDestroyed) ShowLoginPanel();
    }

    /// <summary>Does nothing while the television is on.</summary>
    public void PlayLoginMusic()
    {
        if (!_startPanel.IsFilmOn) PlayMusic(LoginCfg.LoginMusic);
    }

    public void OnMuteChange(bool isMute)
    {
        _startPanel.MuteFilm(isMute);
        AudioManager.Mute(sounds: false, music: isMute);
        if (isMute != IsMuted) Database.UpdateGameUtils(GameUtils.IsLoginBgmMute, isMute);
    }

    /// <summary>
    /// Sends a request to the account service, with a waiting sign if it takes long. Asking for its address first restarts local services
    /// that have died.
    /// </summary>
    /// <param name="url">Builds the request's URL from the service's address.</param>
    internal static async Task<byte[]> RequestAccountService(Func<string, string> url)
    {
        var sign = HttpAsync.Instance;
        sign.Show(true);
        try
        {
            Logic.Instance.SetLoginCfg(await Task.Run(LoginConfig.Load));
            return await Web.GetAnyStatus(url(Logic.LoginInfo.LoginUrl));
        }
        finally
        {
            sign.Live()?.Show(false);
        }
    }

    /// <summary>Explains a request without a usable response: why the local services can't start, or else the given text.</summary>
    internal static string ReasonOf(Task request, string otherwise) =>
        request.Exception?.InnerException?.InnerException is StoreException reason ? PlainMessage.AdviceFor(reason) : otherwise;

    /// <summary>Missing music must not block the login.</summary>
    internal static void PlayMusic(string name)
    {
        if (AudioManager.Has(name)) AudioManager.Play(AudioChannelType.Background, name, isLoop: true);
    }

    /// <summary>Shows the latest update's bulletin, if there is one.</summary>
    public void OnBulletinBtnClick()
    {
        if (Database.GetGameUtils(GameUtils.Version, 0L) == 0 || Database.FindUpdateLog(Database.FindMaxUpdateLogId()) is not { } latest)
            FlyTip.Show("还没有新的公告");
        else _bulletinPanel.Display(latest);
    }

    /// <summary>Back to the story, which needs no account.</summary>
    void Leave()
    {
        Gate.Close();
        LoadScene.Load(LoadScene.DiaryLaunch);
    }

    public void DispatchEvent(NotifierEvent e)
    {
        switch (e.Type)
        {
            case NotifierEventType.Lost:
                if (LastSelected == _loginTolvanePanel || LastSelected == _registerPanel) break;
                FlyTip.Show(LoginCfg.LoginAgain);
                ShowLoginPanel();
                break;
            case NotifierEventType.ConnectSuccess when Gate.IsConnected:
                OnServerConnectSuccess();
                break;
            case NotifierEventType.ConnectFailed:
                MessageShow(LoginCfg.ConnectFailed);
                break;
            case NotifierEventType.PlayerInitFinish:
                AudioManager.RefreshMuteState();
                LoadScene.Load(LoadScene.MainScene);
                break;
            case NotifierEventType.NetRequestFailed:
                SimpleMsgBox.Instance.DisplayNetException(Logic.LoginInfo.LoginUrl);
                break;
        }
    }

    public async void OnServerConnectSuccess()
    {
        Log.Info("连接成功,开始登录");
        var info = _loginRequireInfo;
        var reply = await Gate.DoLoginAsync(info.GameId, info.Account, info.Time, info.Token).While(this);
        switch (reply.Result)
        {
            case LoginResult.Timeout:
                MessageShow(LoginCfg.InvalidTime);
                break;
            case LoginResult.InvalidToken:
                MessageShow(LoginCfg.InvalidToken);
                break;
            case LoginResult.NotExists:
                var panel = CreateRolePanel;
                ShowRadioPanel(panel);
                panel.Display(info.Account);
                break;
        }
    }
}
