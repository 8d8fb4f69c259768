using System.Text.Json;
using Protocol.HTTP;
using Script.AOT.JsonFormatters;
using Script.AOT.Jsons;

namespace Script.UI.Login;

/// <summary>What the registration needs of a login panel.</summary>
public interface ILoginModule
{
    /// <summary>Returns true, after showing the reason, when the account or password is invalid.</summary>
    bool CheckAccountInputInvalid(string account, string password);

    IEnumerator<Wait> LoginAccount(string account, string password);
}

/// <summary>The account and password form. It remembers a digest, never the password.</summary>
public partial class LoginTolvane : MutexShowItem, ILoginModule
{
    public partial class LastLoginInfo
    {
        [Stored] public string Account = "";
        [Stored] public string PassWord = "";
    }

    [Stored] TextField _name, _password;
    [Stored] Button _loginButton, _registerButton;
    [Stored] Toggle _rememberToggle;

    LastLoginInfo? _lastLoginInfo;

    /// <summary>The password field holds the remembered digest, unedited.</summary>
    bool HoldsDigest => _password.IsAtomic;

    /// <summary>The registration is the main button, because nobody has an account here yet.</summary>
    bool _isForNewcomers;

    /// <summary>The account that the player has typed; empty for the remembered one.</summary>
    public string TypedAccount => HoldsDigest ? "" : _name.Text;

    static AccountLogin Login => AccountLogin.Instance!;

    protected override void OnWake()
    {
        base.OnWake();
        _loginButton.Clicked.Add(OnLoginClick);
        _registerButton.Clicked.Add(() => Login.ShowRegisterPanel());
        // A digest belongs to its account and can't be edited.
        _name.ValueChanged.Add(_ =>
        {
            if (HoldsDigest) _password.Text = "";
        });
        _password.ValueChanged.Add(text => _password.IsAtomic = IsRemembered(_name.Text, text));
    }

    protected override void OnEnable()
    {
        _loginButton.Interactable = true;
        _lastLoginInfo = Database.GetGameUtils<LastLoginInfo?>(GameUtils.LastLogin, null);
        bool isForNewcomers = _lastLoginInfo is null && !Database.GetGameUtils(GameUtils.HasAccount, false);
        ChooseMainButton(isForNewcomers);
        // Without a remembered account, the last player here has switched it off.
        _rememberToggle.IsOn = _lastLoginInfo is not null || isForNewcomers;
        if (_lastLoginInfo is not { } last) return;
        _name.SetWithoutNotify(last.Account);
        _password.SetWithoutNotify(last.PassWord);
        _password.IsAtomic = true;
        // The scene selects the name otherwise, and any key would clear the remembered password.
        _loginButton.Select();
    }

    protected override void OnDisable() => Clear();

    /// <summary>The main button has the main colour, stands at the right and takes Enter.</summary>
    void ChooseMainButton(bool isForNewcomers)
    {
        if (isForNewcomers == _isForNewcomers) return;
        _isForNewcomers = isForNewcomers;
        _loginButton.SwapLook(_registerButton);
        var main = isForNewcomers ? _registerButton : _loginButton;
        main.Object.MoveToFront();
        _password.EnterButton = main;
    }

    bool IsRemembered(string account, string password) =>
        _lastLoginInfo is { } last && (last.Account, last.PassWord) == (account, password);

    public void OnLoginClick()
    {
        var (account, password) = (_name.Text, _password.Text);
        if (!CheckAccountInputInvalid(account, password)) Run(LoginAccount(account, password));
    }

    public bool CheckAccountInputInvalid(string account, string password)
    {
        var cfg = Login.LoginCfg;
        string? problem = !cfg.IsNameLength(account.Length) ? string.Format(cfg.NameLenFailed, cfg.NameLenMin, cfg.NameLenMax)
            : !cfg.IsPasswordLength(password.Length) && !IsRemembered(account, password)
                ? string.Format(cfg.PassWordLenFailed, cfg.PWLenMin, cfg.PWLenMax)
            : null;
        if (problem is null) return false;
        ShowMessage(problem);
        return true;
    }

    public IEnumerator<Wait> LoginAccount(string account, string password)
    {
        if (!IsRemembered(account, password)) password = (account + password).ToSha1();
        _loginButton.Interactable = false;
        var request = AccountLogin.RequestAccountService(service => LoginUrl(service, account, password));
        yield return Wait.Until(request);
        _loginButton.Interactable = true;
        Answer(account, password, request);
    }

    static string LoginUrl(string service, string account, string digest)
    {
        long time = TimerManager.UtcTimeStamp;
        return URL.LoginAccount(service, account, time, (time + digest).ToSha1(), Logic.LoginInfo.ServerId);
    }

    void Answer(string account, string digest, Task<byte[]> request)
    {
        var cfg = Login.LoginCfg;
        switch (Read<ILoginState>(request))
        {
            case LoginSuccess { Server: not null } success:
                if (_rememberToggle.IsOn)
                    Database.UpdateGameUtils(GameUtils.LastLogin, new LastLoginInfo { Account = account, PassWord = digest });
                else Database.DeleteGameUtils(GameUtils.LastLogin);
                Database.UpdateGameUtils(GameUtils.HasAccount, true);
                Login.ShowStartPanel(account, success);
                break;
            case LoginClosed closed:
                ShowMessage(closed.Reason);
                break;
            case LoginFailed { Reason: >= LoginFailedReason.WorkDayTimeFull } failed:
                TellPlayTime(failed.Reason);
                break;
            case LoginFailed failed:
                ShowMessage(failed.Reason switch
                {
                    LoginFailedReason.LoginClosed => cfg.LoginClosed,
                    LoginFailedReason.InvalidAccount => cfg.AccountNotExists,
                    LoginFailedReason.PasswordError => cfg.PasswordError,
                    LoginFailedReason.ServerFull => cfg.ServerFull,
                    LoginFailedReason.Timeout => cfg.InvalidTime,
                    _ => cfg.LoginFailed,
                });
                break;
            default:
                ShowMessage(AccountLogin.ReasonOf(request, cfg.LoginFailed));
                break;
        }
    }

    void TellPlayTime(LoginFailedReason reason)
    {
        var cfg = Helper.getCfg<AntiAddictionCfg>(AssetRoot);
        AntiAddictionMsgBox.Instance.Show(reason switch
        {
            LoginFailedReason.WorkDayTimeFull => cfg.WorkDayFullInLogin,
            LoginFailedReason.HoliDayTimeFull => cfg.HoliDayFullInLogin,
            _ => cfg.TotalFullInLogin,
        });
        ClearTyped();
    }

    /// <summary>Parses a service's response; null when it is missing or malformed.</summary>
    internal static T? Read<T>(Task<byte[]> request) where T : class
    {
        try
        {
            return JsonRecords.Read<T>(request.GetAwaiter().GetResult());
        }
        catch (Exception e) when (e is HttpRequestException or JsonException)
        {
            Log.Warning($"The account service: {e.Message}");
            return null;
        }
    }

    public async void ShowMessage(string text)
    {
        var message = MessageBox.Refuse(text);
        ClearTyped();
        await message.GetAwaiter().While(this);
        if (!IsVisible) return;
        if (HoldsDigest) _loginButton.Select();
        else _name.Select();
    }

    /// <summary>Empties the form, unless it holds the remembered account, whose password the player may not know any more.</summary>
    void ClearTyped()
    {
        if (!HoldsDigest) Clear();
    }

    void Clear()
    {
        _password.IsAtomic = false;
        _name.SetWithoutNotify("");
        _password.SetWithoutNotify("");
    }
}
