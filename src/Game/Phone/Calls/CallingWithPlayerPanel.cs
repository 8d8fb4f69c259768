using System.Runtime.InteropServices;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>
/// A call between two players. They send each other voice messages, which the other side taps to hear; strangers also play the quiz.
/// </summary>
public sealed partial class CallingWithPlayerPanel : ConversationFrame, IMessageListener
{
    const float ShortestRecording = 0.5f, EndSeconds = 1;

    [Stored] public Label CallTime;
    [Stored] public PlayerHead Head;
    [Stored] public PhoneVoiceButton VoiceButton;
    [Stored] public Button HangUpButton;
    [Stored] LightningRound _lightningRound;

    readonly VoiceRecorder _voiceRecorder = new();
    readonly VoiceReceiver _voiceReceiver = new();
    PlayerDialogVoiceItem? _leftVoiceItem, _rightVoiceItem;

    /// <summary>A fast caller asks before this side has loaded the contacts, and so before it knows that there is a quiz.</summary>
    NoticeAskQuestionP? _earlyQuestion;
    FreeUsedList<PlayerDialogVoiceItem> _leftVoiceList = null!, _rightVoiceList = null!;
    bool _isOver;

    public FreeUsedList<TextDialogItem> LeftTextList { get; private set; } = null!;
    public FreeUsedList<TextDialogItem> RightTextList { get; private set; } = null!;

    public ModuleEnum ModuleEnum => ModuleEnum.Phone;

    protected override Label Clock => CallTime;

    static Phone Phone => Player.Current.Phone;

    public void SetPlayerHeadIcon(long playerId) => Head.Display(playerId);

    /// <param name="role">What the player does in the quiz between strangers.</param>
    public async void Display(long playerId, RoleType role)
    {
        (_isOver, _earlyQuestion) = (false, null);
        Show();
        var contacts = await Phone.GetContactInfosAsync().While(this.BeginRefresh());
        if (_isOver || contacts.Contains(playerId)) return;
        _lightningRound.Display(role);
        if (_earlyQuestion is { } question) _lightningRound.Dispatch(ModuleEnum, 0, question);
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (!IsVisible) return;
        switch (iUnPackable)
        {
            case NoticeAskQuestionP question when !_lightningRound.IsVisible:
                _earlyQuestion = question;
                break;
            case NoticeSpeakP:
                LeftVoiceInputShow();
                break;
            case NoticeVoiceInfoP piece when _voiceReceiver.Add(piece.Info) is { } samples:
                LeftVoiceShow(samples);
                break;
            case NoticeHangUpP:
                OnHangUpCall();
                break;
        }
    }

    protected override void OnCreate()
    {
        _leftVoiceList = this.CreatePool<PlayerDialogVoiceItem>("LeftPlayDialogVoice");
        _rightVoiceList = this.CreatePool<PlayerDialogVoiceItem>("RightPlayDialogVoice");
        LeftTextList = this.CreatePool<TextDialogItem>("LeftTextDialogItem", static bubble => bubble.Initialize());
        RightTextList = this.CreatePool<TextDialogItem>("RightTextDialogItem", static bubble => bubble.Initialize());
        HangUpButton.Clicked.Add(OnHangUpCall);
        VoiceButton.Initialize(StartVoiceRecorder, StopVoiceRecorder, DiscardRecording);
    }

    protected override void OnFrame()
    {
        if (_voiceRecorder.IsComplete) SendRecording();
    }

    protected override void OnDisable()
    {
        // Before this player counts as free again: the request would end the next call too.
        if (!_isOver) Player.Instance?.Phone.HangUpPhoneReq();
        _isOver = true;
        base.OnDisable();
        _lightningRound.Hide();
        _voiceRecorder.Stop();
        _voiceReceiver.Clear();
        _leftVoiceItem = _rightVoiceItem = null;
        Scroll.Clear();
        foreach (IRecyclable pool in (IRecyclable[])[_leftVoiceList, _rightVoiceList, LeftTextList, RightTextList]) pool.Recycle();
    }

    /// <summary>Either side has hung up.</summary>
    async void OnHangUpCall()
    {
        if (_isOver) return;
        _isOver = true;
        Phone.HangUpPhoneReq();
        StopClock();
        _lightningRound.Hide();
        _ = MessageBox.ShowCommon(Helper.getCfg<StringCfg>(AssetRoot).Stop, EndSeconds);
        await this.Delay(EndSeconds);
        Close();
    }

    void StartVoiceRecorder()
    {
        if (_isOver) return;
        // The end of the last message may still be on its way.
        SendRecording();
        // Otherwise the microphone would hear the message that is playing.
        AudioManager.Stop(AudioChannelType.Mutex);
        Phone.BeginSpeakReq();
        _voiceRecorder.Start();
        RightVoiceInputShow();
    }

    void StopVoiceRecorder()
    {
        // What is too short is refused at once.
        if (_voiceRecorder.IsRecording && _voiceRecorder.End() < ShortestRecording) SendRecording();
    }

    void SendRecording()
    {
        if (!_voiceRecorder.IsRecording) return;
        float[] samples = _voiceRecorder.Stop();
        if (_isOver) return;
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        bool isTooShort = samples.Length < ShortestRecording * VoiceRecorder.RecordFrequency;
        // Without a microphone, or while the system holds it back, the samples are all zero.
        bool isSilent = !samples.AsSpan().ContainsAnyExcept(0);
        if (isTooShort || isSilent)
        {
            FlyTip.Refuse(isTooShort ? texts.RecordHint : texts.NoMicrophone);
            samples = [];
        }
        Finish(samples);
    }

    /// <summary>The player has turned to another window: what was said until then may not be meant for the other side.</summary>
    void DiscardRecording()
    {
        if (!_voiceRecorder.IsRecording) return;
        _voiceRecorder.Stop();
        if (!_isOver) Finish([]);
    }

    /// <param name="samples">Without any, the bubbles on both sides disappear.</param>
    void Finish(float[] samples)
    {
        Send(samples);
        RightVoiceShow(samples);
    }

    void Send(float[] samples)
    {
        byte[] bytes = MemoryMarshal.AsBytes(_voiceRecorder.ToShortArray(samples)).ToArray();
        for (int at = 0; at < bytes.Length; at += VoiceMessage.PieceSize)
            Phone.VoiceInfoReq(new() { Data = bytes, Offset = at, Used = Math.Min(VoiceMessage.PieceSize, bytes.Length - at) });
        Phone.VoiceInfoReq(new());
    }

    void RightVoiceInputShow() => _rightVoiceItem = AddInput(_rightVoiceList);

    void LeftVoiceInputShow()
    {
        // A message that never ended, because the other client gave it up.
        LeftVoiceShow([]);
        _voiceReceiver.Clear();
        _leftVoiceItem = AddInput(_leftVoiceList);
    }

    PlayerDialogVoiceItem AddInput(FreeUsedList<PlayerDialogVoiceItem> pool)
    {
        var bubble = pool.Alloc();
        bubble.DisplayInputAnimation();
        Scroll.AddNewItem(bubble);
        bubble.Object.IsActive = true;
        return bubble;
    }

    void RightVoiceShow(float[] samples)
    {
        Fill(_rightVoiceItem, samples, _rightVoiceList);
        _rightVoiceItem = null;
    }

    void LeftVoiceShow(float[] samples)
    {
        Fill(_leftVoiceItem, samples, _leftVoiceList);
        _leftVoiceItem = null;
    }

    void Fill(PlayerDialogVoiceItem? bubble, float[] samples, FreeUsedList<PlayerDialogVoiceItem> pool)
    {
        if (bubble is null) return;
        if (samples.Length > 0)
        {
            bubble.SetData(samples);
            Scroll.Resize();
            return;
        }
        Scroll.Remove(bubble);
        pool.Free(bubble);
    }
}
