using NetMsg.App;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>Rings over whatever the player is doing. A story character's call has no button to refuse it, but the back key does.</summary>
public sealed partial class PhoneCallInPanel : AssetRootWindow, IMessageListener
{
    [Stored] public PlayerHead Head;
    [Stored] public Label PhoneNumber;
    [Stored] public Button PickUpButton, HangUpButton;
    [Stored] public RectTransform LeftCallTween, RightCallTween;

    bool _hasChoose, _isCovered;
    long _callerId;

    /// <summary>0 for a story character.</summary>
    int _callId;

    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    /// <summary>Offers another player's call.</summary>
    public static void CallIn(NoticeCallP message) => CanvasHelper.Popup<PhoneCallInPanel>().Refresh(message.CallId, message.CallerId);

    /// <summary>Makes a story character call the player.</summary>
    public static void NpcCallIn(int npcId) => CanvasHelper.Popup<PhoneCallInPanel>().Refresh(0, npcId);

    public void Refresh(int callId, long callerId)
    {
        (_callId, _callerId, _hasChoose, _isCovered) = (callId, callerId, false, false);
        Head.Display(callerId);
        PhoneNumber.Text = $"{callerId}";
        HangUpButton.Object.IsActive = callId != 0;
        Object.MoveToFront();
        Show();
        AudioManager.PlayNoWait(AudioChannelType.Mutex, Helper.getCfg<PhoneCfg>(this).CallIn, isLoop: true);
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsVisible && _callId != 0 && iUnPackable is NoticeHangUpP) Close();
    }

    public override void OnPause()
    {
        _isCovered = true;
        base.OnPause();
    }

    /// <summary>What covers a ringing phone has ended the call.</summary>
    public override void OnResume() => Close();

    protected override void OnCreate()
    {
        PickUpButton.Clicked.Add(OnPickUpClick);
        HangUpButton.Clicked.Add(Close);
    }

    protected override void OnWake()
    {
        base.OnWake();
        RingingWaves.Start(LeftCallTween, RightCallTween);
    }

    protected override void OnEnable()
    {
        AudioManager.HoldMusic(this);
        base.OnEnable();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        AudioManager.ReleaseMusic(this);
        // A character who rang just as an app was opening tries again.
        if (_callId == 0 && _isCovered && !_hasChoose || Player.Instance?.Phone is not { } phone) return;
        phone.AddCallRecord(_callId, false, _hasChoose ? Phone.Connected : Phone.NotConnected, _callerId);
        if (_callId != 0) phone.ReplyCallReq(_callId, _hasChoose);
        else phone.ReplyNpcCallReq((int)_callerId, _hasChoose);
    }

    void Close() => FrameStack.Close(this);

    /// <summary>
    /// This screen stays until the conversation covers it, which takes some frames on a slow machine. So nobody else rings meanwhile.
    /// </summary>
    async void OnPickUpClick()
    {
        if (_hasChoose) return;
        _hasChoose = true;
        var talk = _callId == 0 ? await Player.Current.Chat.TakeUpCallAsync((int)_callerId).While(this) : null;
        if (WindowManager.Show(AppType.Phone) is not PhoneManager phone)
        {
            Close();
            Player.Current.Phone.HangUpPhoneReq();
        }
        else if (_callId != 0)
        {
            phone.CallingWithPlayerPanel.SetPlayerHeadIcon(_callerId);
            phone.CallingWithPlayerPanel.Display(_callerId, RoleType.Answerer);
        }
        else if (talk is not null) phone.OnThePhonePanel.NpcPanel.CallingWith(talk);
    }
}
