using NetMsg.App;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>Rings over whatever the player is doing. A story character's call has no button to refuse it, but the back key does.</summary>
public sealed partial class PhoneCallInPanel : AssetRootWindow, IMessageListener, INotifierEventListener
{
    /// <summary>The phone app while it opens for a picked-up call, which takes some frames on a slow machine.</summary>
    static readonly WorldLocal<PhoneManager?> _opening = new();

    [Stored] public Label Name, PhoneNumber;
    [Stored] public Image Head;
    [Stored] public Button PickUpButton, HangUpButton;
    [Stored] public RectTransform LeftCallTween, RightCallTween;

    bool _hasChoose;
    long _callerId;

    /// <summary>0 for a story character.</summary>
    int _callId;

    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Phone;
    public NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    /// <summary>Offers another player's call.</summary>
    public static void CallIn(NoticeCallP message) => CanvasHelper.Popup<PhoneCallInPanel>().Refresh(message.CallId, message.CallerId);

    /// <summary>Makes a story character call the player, as soon as the phone is free and no guide or battle is running.</summary>
    public static async void NpcCallIn(int npcId)
    {
        var player = Player.Instance;
        while (Player.Instance == player && !CanRing) await AwaiterHelper.Yield;
        if (player is not null && Player.Instance == player) CanvasHelper.Popup<PhoneCallInPanel>().Refresh(0, npcId);
    }

    /// <summary>A new phone level is celebrated first, and several callers ring one after another.</summary>
    static bool CanRing => HomePage.Instance is not null && CanvasHelper.Instanse is not null && !GuideManager.IsGuiding
        && _opening.Value.Live() is null
        && FrameStack.Top is not (CallFrame or PhoneCallInPanel or UpgradeManager);

    public void Refresh(int callId, long callerId)
    {
        (_callId, _callerId, _hasChoose) = (callId, callerId, false);
        RefreshPlayer();
        HangUpButton.Object.IsActive = callId != 0;
        Object.MoveToFront();
        Show();
        AudioManager.PlayNoWait(AudioChannelType.Mutex, Helper.getCfg<PhoneCfg>(this).CallIn, isLoop: true);
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsVisible && _callId != 0 && iUnPackable is NoticeHangUpP) Close();
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsVisible && e is PlayerInfoUpdateEvent update && update.PlayerId == _callerId) RefreshPlayer();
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
        if (Player.Instance?.Phone is not { } phone) return;
        phone.AddCallRecord(_callId, false, _hasChoose ? Phone.Connected : Phone.NotConnected, _callerId);
        phone.ReplyCallReq(_callId != 0 ? _callId : -(int)_callerId, _hasChoose);
    }

    void RefreshPlayer()
    {
        var caller = DynamicCaches.GetPlayerCache(_callerId);
        (Name.Text, PhoneNumber.Text, Head.Sprite) = (caller.Name, $"{_callerId}", HeadSprites.Head(caller.Head, this));
    }

    void Close() => FrameStack.Close(this);

    async void OnPickUpClick()
    {
        var (callId, callerId, head) = (_callId, _callerId, Head.Sprite);
        _hasChoose = true;
        Close();
        if (WindowManager.Show(AppType.Phone) is not PhoneManager phone)
        {
            Player.Current.Phone.HangUpPhoneReq();
            return;
        }
        _opening.Value = phone;
        if (callId != 0)
        {
            phone.CallingWithPlayerPanel.SetPlayerHeadIcon(callerId, head);
            phone.CallingWithPlayerPanel.Display(callerId, RoleType.Answerer);
        }
        else if (await Player.Current.Chat.GetNpcChatInfos((int)callerId).While(phone) is { } npcInfo)
            phone.OnThePhonePanel.NpcPanel.CallingWith(npcInfo);
        // A number that has gone dead meanwhile: the dialling screen says so.
        else phone.OnThePhonePanel.Call(callerId);
        while (phone is { IsDestroyed: false, IsVisible: false }) await AwaiterHelper.Yield;
        _opening.Value = null;
    }
}
