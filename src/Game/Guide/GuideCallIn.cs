namespace Kelvarin.Game;

/// <summary>
/// A guide's incoming call. It rings until it is answered, plays one voice clip with its words in the speech box, and closes.
/// </summary>
public sealed partial class GuideCallIn : AssetRootWidget
{
    /// <summary>The focus name of the answer button, which lies under the guide layer.</summary>
    public const string AnswerFocus = "GuideAnswer";

    /// <summary>Seconds after the clip for reading its words to the end.</summary>
    const float ReadingTime = 0.9f;

    [Stored] public Button AnswerBt;
    [Stored] public Label StatusTip, _timeText;
    [Stored] public RectTransform LeftCallTween, RightCallTween;
    [Stored] Image _callerHead;
    [Stored] Label _callerName;

    PhoneCfg _phoneCfg = null!;
    DialogueGuideCfg? _guide;
    string _audioName = "";
    Action? _onGuideEnd;
    bool _isRinging;

    /// <summary>Whether a call is ringing or in progress.</summary>
    public static bool IsOpen => CanvasHelper.Existing<GuideCallIn>() is { Object.IsActive: true };

    /// <summary>Whether a call is in progress.</summary>
    public static bool IsAnswered => IsOpen && !CanvasHelper.Existing<GuideCallIn>()!._isRinging;

    /// <summary>Starts ringing.</summary>
    /// <param name="onGuideEnd">Runs after the clip, when the panel has closed.</param>
    /// <param name="guide">Says who calls.</param>
    public static void Display(string audioName, Action onGuideEnd, DialogueGuideCfg? guide = null)
    {
        HangUp();
        var panel = CanvasHelper.Popup<GuideCallIn>();
        (panel._audioName, panel._onGuideEnd, panel._guide) = (audioName, onGuideEnd, guide);
        panel._callerName.Text = guide?.Speaker ?? "";
        if (guide is { Head: not "" }) panel._callerHead.Sprite = guide.Head.LoadSprite(panel.AssetRoot);
        panel.Object.MoveToFront();
        panel.Show();
    }

    /// <summary>Closes the panel without running its callback, and lets the music go on.</summary>
    public static void HangUp()
    {
        if (!IsOpen) return;
        CanvasHelper.Existing<GuideCallIn>()!.Hide();
        AudioManager.EndMutex();
    }

    protected override void OnWake()
    {
        base.OnWake();
        _phoneCfg = Helper.getCfg<PhoneCfg>(AssetRoot);
        AnswerBt.Clicked.Add(() => Run(Answer()));
        RingingWaves.Start(LeftCallTween, RightCallTween);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        SetRinging(true);
        _timeText.Text = "";
        if (AudioManager.IsReady) AudioManager.PlayNoWait(AudioChannelType.Mutex, _phoneCfg.CallIn, isLoop: true);
    }

    /// <summary>The home page starts its music some frames after it has asked for the guide.</summary>
    protected override void OnFrame()
    {
        if (AudioManager.IsReady && AudioManager.IsPlaying(AudioChannelType.Mutex) && AudioManager.IsPlaying(AudioChannelType.Background))
            AudioManager.Pause(AudioChannelType.Background);
    }

    void SetRinging(bool isRinging)
    {
        _isRinging = isRinging;
        AnswerBt.Object.IsActive = LeftCallTween.Object.IsActive = RightCallTween.Object.IsActive = isRinging;
        StatusTip.Text = isRinging ? _phoneCfg.CallingIn : _phoneCfg.InCall;
    }

    /// <summary>It waits for the clip's length and not for the channel, because a sound that is replaced never reports its end.</summary>
    IEnumerator<Wait> Answer()
    {
        SetRinging(false);
        Run(CallClock.Run(_timeText));
        yield return Wait.RealSeconds(Speak() + ReadingTime);
        HangUp();
        _onGuideEnd?.Invoke();
    }

    /// <summary>Returns the length of the clip in seconds, or 0 if it can't be loaded.</summary>
    float Speak()
    {
        try
        {
            var clip = _audioName.LoadAudioClip(AssetRoot);
            AudioManager.Play(AudioChannelType.Mutex, clip);
            if (SpokenLine.TextOf(_audioName, AssetRoot) is not "" and var words)
            {
                DialogueMessageBox.Instance.SetSpeaker(_guide);
                DialogueMessageBox.Instance.Say(words, clip.Length, useMask: false, completedCb: null);
            }
            return clip.Length;
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The voice of a guide's call, {_audioName}");
            return 0;
        }
    }
}
