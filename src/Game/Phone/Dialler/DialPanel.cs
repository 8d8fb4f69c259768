using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>The phone app's dialler, and the choice of who may ring the player.</summary>
public sealed partial class DialPanel : Widget
{
    const float HintSeconds = 2, FadeSeconds = 1;

    [Stored] SceneObject _nullHintGo;
    [Stored] Label _phoneText;
    [Stored] Button _callBt, _deleteBtn;
    [Stored] Toggle _callInSet;

    /// <summary>One toggle for each <see cref="CallerSetup"/>, in its order.</summary>
    [Stored] SceneObject _selections;

    CallerSetup _lastCallInSet;

    CanvasGroup NullHint => field ??= _nullHintGo.Require<CanvasGroup>();

    public void ShowNumber(string number) => _phoneText.Text = number;

    protected override void OnCreate()
    {
        _callBt.Clicked.Add(OnCallButtonClick);
        _deleteBtn.Clicked.Add(OnDeleteButtonClick);
        _callInSet.ValueChanged.Add(OnCallInSetClick);
        foreach (var (setup, option) in _selections.Children.Index())
        {
            option.Get<Toggle>()!.ValueChanged.Add(isOn =>
            {
                if (!isOn) return;
                _lastCallInSet = (CallerSetup)setup;
                // At once, because the player may close the game from here.
                Player.Current.Phone.SetCallerSetupReq(_lastCallInSet);
                _callInSet.IsOn = false;
            });
        }
    }

    protected override async void OnEnable() =>
        _lastCallInSet = await Player.Current.Phone.GetCallerSetupAsync().While(this.BeginRefresh());

    protected override void OnDisable()
    {
        this.BeginRefresh();
        _phoneText.Text = "";
        _callInSet.IsOn = false;
        HideHint();
    }

    void OnCallInSetClick(bool isOn)
    {
        _selections.IsActive = isOn;
        if (!isOn) return;
        foreach (var (setup, option) in _selections.Children.Index())
            option.Get<Toggle>()!.SetWithoutNotify(setup == (int)_lastCallInSet);
    }

    void OnDeleteButtonClick()
    {
        if (_phoneText.Text is [.. var rest, _]) _phoneText.Text = rest;
    }

    void OnCallButtonClick()
    {
        if (long.TryParse(_phoneText.Text, out long number) && CanDial(number)) PhoneManager.Current.OnThePhonePanel.Call(number);
        else ShowHint();
    }

    /// <summary>Characters who only write can't be called. A number that nobody has can be dialled, and gets the tone for it.</summary>
    static bool CanDial(long number) =>
        number > int.MaxValue || PhoneManager.Current.NpcCfgs[(int)number] is null or { Type: NpcType.Phone };

    void ShowHint()
    {
        HideHint();
        _nullHintGo.IsActive = true;
        NullHint.FadeTo(0, FadeSeconds).Delay(HintSeconds).OnComplete(HideHint);
    }

    void HideHint()
    {
        NullHint.KillTweens();
        NullHint.Alpha = 1;
        _nullHintGo.IsActive = false;
    }
}
