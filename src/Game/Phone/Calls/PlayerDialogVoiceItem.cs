namespace Kelvarin.Game;

/// <summary>A voice message in a call with a player. A tap plays it, and another stops it.</summary>
public sealed partial class PlayerDialogVoiceItem : Selectable, IPointerClick, IDialogItem, IRecyclable
{
    public enum StateType { Normal, InInput, Playing, PlayEnd }

    /// <summary>Width for each second of the message, up to <see cref="MaxGrowth"/>.</summary>
    const float WidthPerSecond = 16, MaxGrowth = 320;

    [Stored] public float Padding;
    [Stored] public DialogItemPos Pos;

    /// <summary>The length of the message.</summary>
    [Stored] public Label Time;
    [Stored] public SceneObject InputAnimation;
    [Stored] public ChatVoiceAnimation VoiceAnimation;

    float[]? _data;
    SoundClip? _clip;
    float _emptyWidth;

    /// <summary>Setting it acts too: it shows that the message is being recorded, plays it, or stops it.</summary>
    public StateType VoiceState
    {
        get;
        set
        {
            field = value;
            switch (value)
            {
                case StateType.InInput:
                    Show(isRecording: true);
                    break;
                case StateType.Playing:
                    PlayVoice();
                    break;
                case StateType.PlayEnd:
                    StopVoice();
                    break;
            }
        }
    }

    SoundClip Clip => _clip ??= SoundClip.FromSamples("voice", _data!, VoiceRecorder.RecordFrequency, VoiceRecorder.Channels);

    /// <summary>Somebody is recording the message.</summary>
    public void DisplayInputAnimation() => VoiceState = StateType.InInput;

    public void SetData(float[] samples)
    {
        _data = samples;
        Show(isRecording: false);
        int seconds = Math.Max(1, samples.Length / VoiceRecorder.RecordFrequency);
        Time.Text = $"{seconds}″";
        Object.Rect!.Width = _emptyWidth + Math.Min(seconds * WidthPerSecond, MaxGrowth);
    }

    public async void PlayVoice()
    {
        var playing = this.BeginRefresh();
        VoiceAnimation.PlayAnimation();
        await AudioManager.Play(AudioChannelType.Mutex, Clip);
        if (playing.IsCurrent) VoiceState = StateType.PlayEnd;
    }

    public void StopVoice()
    {
        VoiceAnimation.StopAnimation();
        AudioManager.Stop(AudioChannelType.Mutex);
    }

    public void OnPointerClick(PointerEvent e)
    {
        // The second half of a double click would stop it at once.
        World.Part<PointerEvents>().EndClick();
        if (VoiceState == StateType.Playing) VoiceState = StateType.PlayEnd;
        else if (_data is not null) VoiceState = StateType.Playing;
    }

    public override void OnDeselect(PointerEvent? e)
    {
        base.OnDeselect(e);
        if (VoiceState == StateType.Playing) VoiceState = StateType.PlayEnd;
    }

    public float GetHeight() => Object.Rect!.Height;
    public float GetPadding() => Padding;
    public Transform GetTransform() => Transform;
    public DialogItemPos GetItemPos() => Pos;

    public void Recycle()
    {
        this.BeginRefresh();
        Object.IsActive = false;
        Object.SetParent(null);
        (_data, _clip, VoiceState) = (null, null, StateType.Normal);
        InputAnimation.IsActive = VoiceAnimation.Object.IsActive = false;
        (Time.Text, Object.Rect!.Width) = ("", _emptyWidth);
    }

    public void Dispose() => Object.Destroy();

    protected override void OnCreate()
    {
        base.OnCreate();
        _emptyWidth = Object.Rect!.Width;
    }

    void Show(bool isRecording) => (InputAnimation.IsActive, VoiceAnimation.Object.IsActive) = (isRecording, !isRecording);
}
