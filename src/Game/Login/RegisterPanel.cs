using Protocol.HTTP;
using Script.AOT.JsonFormatters;

namespace Script.UI.Login;

/// <summary>Registers an account and logs in with it.</summary>
public partial class RegisterPanel : MutexShowItem
{
    [Stored] TextField _account, _password, _passwordConfirm;
    [Stored] Button _backButton, _registerButton;

    /// <summary>A notice about real names that content may bring; the panel leaves it alone.</summary>
    [Stored] SceneObject? _nameIdInfo;

    ILoginModule _loginModule = null!;

    static AccountLogin Login => AccountLogin.Instance!;

    public void Initialize(ILoginModule loginModule) => _loginModule = loginModule;

    /// <summary>Takes over what the player has typed into the login form.</summary>
    public void Begin(string account)
    {
        if (account != "") _account.SetWithoutNotify(account);
        SelectField();
    }

    /// <summary>Puts the cursor into the account's name until that is long enough, and then into the password.</summary>
    void SelectField() => (Login.LoginCfg.IsNameLength(_account.Text.Length) ? _password : _account).Select();

    async void SelectFieldAfterMessage()
    {
        await MessageBox.Instance.GetAwaiter().While(this);
        SelectField();
    }

    protected override void OnWake()
    {
        base.OnWake();
        _backButton.Clicked.Add(() => Login.ShowLoginPanel());
        _registerButton.Clicked.Add(OnRegisterClick);
    }

    protected override void OnEnable() => _registerButton.Interactable = true;

    public void OnRegisterClick()
    {
        var (account, password) = (_account.Text, _password.Text);
        if (password != _passwordConfirm.Text) ShowMessage(Login.LoginCfg.ConfirmFailed);
        else if (_loginModule.CheckAccountInputInvalid(account, password)) SelectFieldAfterMessage();
        else Run(RegisterAccount(account, password, "undefined", "undefined"));
    }

    public IEnumerator<Wait> RegisterAccount(string account, string password, string name, string id)
    {
        string digest = (account + password).ToSha1();
        _registerButton.Interactable = false;
        var request = AccountLogin.RequestAccountService(service => URL.CreateAccount(service, account, digest, name, id));
        yield return Wait.Until(request);
        var cfg = Login.LoginCfg;
        switch (LoginTolvane.Read<ICreateState>(request))
        {
            case CreateSuccess:
                yield return Wait.For(_loginModule.LoginAccount(account, password));
                break;
            case CreateClosed closed:
                ShowMessage(closed.Reason);
                break;
            case CreateFailed { Reason: CreateFailedReason.AccountAlreadExists }:
                ShowMessage(cfg.AccountAlreadExists);
                break;
            case CreateFailed { Reason: CreateFailedReason.AccountLenInvalid }:
                ShowMessage(string.Format(cfg.NameLenFailed, cfg.NameLenMin, cfg.NameLenMax));
                break;
            case CreateFailed { Reason: CreateFailedReason.PasswordLenInvalid }:
                ShowMessage(string.Format(cfg.PassWordLenFailed, cfg.PWLenMin, cfg.PWLenMax));
                break;
            default:
                ShowMessage(AccountLogin.ReasonOf(request, cfg.RegisterFailed));
                break;
        }
        _registerButton.Interactable = true;
    }

    public void ShowMessage(string text)
    {
        MessageBox.Refuse(text);
        Clear();
        SelectFieldAfterMessage();
    }

    public void Clear()
    {
        _account.SetWithoutNotify("");
        _password.SetWithoutNotify("");
        _passwordConfirm.SetWithoutNotify("");
    }
}
