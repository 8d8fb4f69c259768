namespace Kelvarin.Game;

/// <summary>The password screen. A wrong password shakes the input, which then has to be tapped before the next try.</summary>
public partial class LoginPanel : Widget
{
    const float _shakeTime = 0.5f, _shakeStrength = 100;
    const int _vibrations = 10;

    /// <summary>Covers the input after a wrong password.</summary>
    [Stored] Button _wrongAlert;
    [Stored] Label _wrongHint, _placeHolder;
    [Stored] Button _loginBtn;
    [Stored] TextField _inputField;

    Tween _inputFieldTweener;

    PrisonBreakCfg Cfg => Helper.getCfg<PrisonBreakCfg>(AssetRoot);

    protected override void OnCreate()
    {
        _inputFieldTweener = _inputField.Object.Rect!.Shake(new(_shakeStrength), _shakeTime, _vibrations / _shakeTime)
            .OnPlay(BeginAlert).OnComplete(EndAlert).KeepAlive().Pause();
        _wrongAlert.Clicked.Add(ResetInputField);
        _wrongAlert.Clicked.Add(_inputField.Select);
        _loginBtn.Clicked.Add(OnLoginBtnClick);
        (_wrongHint.Text, _placeHolder.Text) = (Cfg.PasswordWrongHint, Cfg.PasswordHint);
        ResetInputField();
    }

    void BeginAlert()
    {
        _wrongAlert.Object.IsActive = true;
        _wrongAlert.Interactable = false;
    }

    void EndAlert()
    {
        _wrongAlert.Interactable = true;
        _wrongHint.Object.IsActive = true;
    }

    protected override void OnEnable() => _inputField.Select();

    protected override void OnDisable()
    {
        _inputFieldTweener.Pause();
        ResetInputField();
    }

    public void ResetInputField()
    {
        _wrongHint.Object.IsActive = _wrongAlert.Object.IsActive = false;
        _inputField.SetWithoutNotify("");
        _inputField.Object.Rect!.AnchoredPosition = default;
        _loginBtn.Interactable = true;
    }

    public void OnLoginBtnClick()
    {
        if (PrisonPassword.Try(_inputField.Text, Cfg.Password))
        {
            Player.Current.PrisonBreak.ReqUnLock(0);
            Hide();
            return;
        }
        _loginBtn.Interactable = false;
        _inputFieldTweener.Restart();
    }
}
