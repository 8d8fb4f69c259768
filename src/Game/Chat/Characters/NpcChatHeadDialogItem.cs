namespace Kelvarin.Game.NpcChat;

/// <summary>A line in the conversation with a story character: text, a web address, a voice message or a picture.</summary>
public sealed partial class NpcChatHeadDialogItem : HeadDialogItem
{
    /// <summary>After so many seconds at most, a new line has been typed and its bubble shows it.</summary>
    public const float ArrivalSeconds = 1;

    const float InputAnimDuration = 0.6f;

    /// <summary>Leaves room for the sound waves before the words of a voice line.</summary>
    const string WaveSpace = "\u3000\u3000";

    ContentType _recordType;
    string _recordContent = "";
    ChatNpcPanel _chatNpcPanel = null!;

    public override void Initialize()
    {
        base.Initialize();
        _chatNpcPanel = Object.GetInParents<ChatNpcPanel>()!;
        PictureButton?.Clicked.Add(OnPictureClick);
        BubbleButton?.Clicked.Add(OnBubbleClick);
    }

    /// <summary>A character's new line appears after a moment of typing.</summary>
    public async void Refresh(NpcChatRecord record)
    {
        var refresh = this.BeginRefresh();
        bool isNew = record.IsNew;
        SetRoleInfo(record.SayId);
        (_recordType, _recordContent) = (record.ContentType, record.Content);
        if (isNew && record.SayId != Player.Current.PlayerId)
        {
            DisplayInputAnimation();
            await this.Delay(InputAnimDuration);
            if (!refresh.IsCurrent) return;
            StopInputAnimation();
        }
        switch (_recordType)
        {
            case ContentType.Text or ContentType.Url:
                Display(_recordContent, isNew);
                break;
            case ContentType.Voice:
                Display(WaveSpace + SpokenLine.TextOf(_recordContent, AssetRoot), isNew);
                VoiceAnim.Object.IsActive = true;
                break;
            case ContentType.Picture:
                DisplayPicture(_recordContent.LoadSprite(AssetRoot));
                if (isNew) KeepInView();
                break;
        }
    }

    /// <summary>Also drops a line that is still being typed, and the wait for a voice that is still playing.</summary>
    public override void Recycle()
    {
        base.Recycle();
        this.BeginRefresh();
    }

    public async void PlayVoice()
    {
        if (_chatNpcPanel.LastPlayVoiceItem.Live() is { } last)
        {
            last.BeginRefresh();
            last.VoiceAnim.StopAnimation();
        }
        _chatNpcPanel.LastPlayVoiceItem = this;
        var playing = this.BeginRefresh();
        VoiceAnim.PlayAnimation();
        await AudioManager.Play(AudioChannelType.Mutex, _recordContent);
        if (playing.IsCurrent) StopVoice();
    }

    public void StopVoice()
    {
        _chatNpcPanel.LastPlayVoiceItem = null;
        VoiceAnim.StopAnimation();
        AudioManager.EndMutex();
    }

    public void DisplayInputAnimation() => InputAnimation.Object.IsActive = true;
    public void StopInputAnimation() => InputAnimation.Object.IsActive = false;

    void OnBubbleClick()
    {
        if (_recordType == ContentType.Url && Content.Text != "") WebPage.Show(Content.Text);
        else if (_recordType == ContentType.Voice && VoiceAnim.Object.IsActive) PlayVoice();
    }

    void OnPictureClick()
    {
        if (_recordType == ContentType.Picture) _chatNpcPanel.PicturePanel.Display(_recordContent);
    }
}
