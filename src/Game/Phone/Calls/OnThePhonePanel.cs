using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>The dialling screen: rings a player or a story character, and hands an answered call to its conversation screen.</summary>
public sealed partial class OnThePhonePanel : CallFrame, IMessageListener
{
    [Stored] public CallingWithNpcPanel NpcPanel;
    [Stored] public CallingWithPlayerPanel PlayerDialog;
    [Stored] public PlayerHead HeadImg;
    [Stored] public Label PhoneText;
    [Stored] Label _stateText;
    [Stored] public Button HangupBt;
    [Stored] public RectTransform LeftCallTween, RightCallTween;

    long _playerId;

    /// <summary>The server's id of a call that is ringing; 0 before it has placed the call, and from the answer on.</summary>
    int _callId;

    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    static Phone Model => Player.Current.Phone;

    /// <summary>Players have long numbers, and story characters short ones.</summary>
    public void Call(long number)
    {
        if (number >= Player.MiniPlayerId) CallPlayerAsync(number);
        else CallNpc(number);
    }

    public async void CallNpc(long npcId)
    {
        var call = Begin(npcId);
        var npcInfo = npcId <= int.MaxValue ? await Player.Current.Chat.TakeUpCallAsync((int)npcId).While(call) : null;
        if (npcInfo is null)
        {
            EndUnanswered(PhoneCfg.NullNumber);
            return;
        }
        HangupBt.Interactable = true;
        // Closing the screen stops the tone, and then this never goes on.
        await AudioManager.Play(AudioChannelType.Mutex, PhoneCfg.CallOut);
        NpcPanel.CallingWith(npcInfo);
    }

    public async void CallPlayerAsync(long playerId)
    {
        if (playerId == Player.Current.PlayerId)
        {
            Begin(playerId);
            EndUnanswered(PhoneCfg.Off);
            return;
        }
        // Sent before this screen makes the player busy. Otherwise two who dial each other would both be told that the other one is.
        var placing = Model.CallPlayerAsync(playerId);
        var call = Begin(playerId);
        AudioManager.PlayNoWait(AudioChannelType.Mutex, PhoneCfg.CallOut, isLoop: true);
        var reply = await placing;
        if (!call.IsCurrent)
        {
            // The screen has closed meanwhile, but the other phone has begun to ring.
            if (reply.Result == CallPlayerR.Success) GiveUp(reply.CallId, playerId);
            return;
        }
        HangupBt.Interactable = true;
        if (reply.Result == CallPlayerR.Success) _callId = reply.CallId;
        else EndUnanswered(PhoneCfg.Off);
    }

    public void Refresh(long playerId)
    {
        _playerId = playerId;
        PhoneText.Text = $"{playerId}";
        HeadImg.Display(playerId);
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (!IsVisible) return;
        switch (iUnPackable)
        {
            case NoticeReplyCallP answer when _callId != 0 && answer.CallId == _callId:
                _callId = 0;
                Model.AddCallRecord(answer.CallId, true, answer.Accept ? Phone.Connected : Phone.NotConnected, _playerId);
                if (answer.Accept) Talk(RoleType.Questioner);
                else EndUnanswered(PhoneCfg.Off);
                break;
            // Both dial each other at the same moment. The other one's call got through first, so it is this side that answers.
            case NoticeCallP crossing when _callId == 0 && crossing.CallerId == _playerId:
                Model.ReplyCallReq(crossing.CallId, true);
                Model.AddCallRecord(crossing.CallId, false, Phone.Connected, _playerId);
                Talk(RoleType.Answerer);
                break;
        }
    }

    protected override void OnCreate() => HangupBt.Clicked.Add(Close);

    protected override void OnWake()
    {
        base.OnWake();
        RingingWaves.Start(LeftCallTween, RightCallTween);
    }

    /// <summary>However the screen closes, a phone that is still ringing is told.</summary>
    protected override void OnDisable()
    {
        if (_callId != 0) GiveUp(_callId, _playerId);
        _callId = 0;
        base.OnDisable();
    }

    static void GiveUp(int callId, long playerId)
    {
        if (Player.Instance?.Phone is not { } phone) return;
        phone.AddCallRecord(callId, true, Phone.NotConnected, playerId);
        phone.HangUpPhoneReq();
    }

    AwaitScope Begin(long number)
    {
        Show();
        Refresh(number);
        _stateText.Text = PhoneCfg.Calling;
        HangupBt.Interactable = false;
        return this.BeginRefresh();
    }

    void Talk(RoleType role)
    {
        PlayerDialog.SetPlayerHeadIcon(_playerId);
        PlayerDialog.Display(_playerId, role);
    }

    /// <summary>Says the same for every reason, so that nobody learns whether they were refused or blocked.</summary>
    async void EndUnanswered(string tone)
    {
        _stateText.Text = PhoneCfg.NoAnswer;
        HangupBt.Interactable = true;
        await AudioManager.Play(AudioChannelType.Mutex, tone);
        Close();
    }
}
