using NetMsg.Journal;
using Script.UI.Diary.Dialogue;

namespace Script.UI.Diary;

/// <summary>The interface of the diary's scene: the talk frame, the area's name, and the way to the other players.</summary>
public sealed partial class DiaryUIController : AssetRepeaterWidget
{
    const string _EndAni = "End", MoreChat = "......";

    [Stored] Button _backButton;
    [Stored] Label _title, _speakerName;
    [Stored] public Toggle ShowOthers;
    [Stored, Child<Label>(0, 0)] Button _chatBtn;
    [Stored] DiaryChatPanel _chatPanel;

    /// <summary>Characters a second.</summary>
    [Stored] float _typeSpeed = 24;

    /// <summary>The talk frame: the line, the arrow that asks for the action key, and the head. A tap on it is that key.</summary>
    [Stored, Child<Label>(0), Child<Image>(2)] public RectTransform HeadFrame;
    [Stored] public RectTransform DiaryOver, AgentTitleAnchor;

    Image _headIcon = null!;
    Label _contentText = null!;
    RectTransform _textContentRect = null!;
    Vector2 _textPlace;
    float _textWidth;
    SceneObject _indicatorArrow = null!, _chatInfo = null!;

    static DiaryScene Scene => DiaryScene.Current;
    static bool IsLoggedIn => Kelvarin.Game.Player.Instance is { IsInitialized: true };

    protected override void OnCreate()
    {
        _contentText = HeadFrame.Object.GetChildComponent<Label>(0)!;
        _textContentRect = _contentText.RectTransform;
        _textPlace = _textContentRect.AnchoredPosition;
        _textWidth = _textContentRect.Width;
        _indicatorArrow = HeadFrame.Object.Child(1);
        _headIcon = HeadFrame.Object.GetChildComponent<Image>(2)!;
        _chatInfo = _chatBtn.Object.Child(0);

        _backButton.Clicked.Add(LeaveDiary);
        DiaryOver.Get<Button>()!.Clicked.Add(LeaveDiary);
        ShowOthers.ValueChanged.Add(OnShowOthersStateChanged);
        _chatBtn.Clicked.Add(() => _chatPanel.Show());
        HeadFrame.Get<Button>()!.Clicked.Add(static () => JoyStick.OnJoyKeyClick?.Invoke());
    }

    protected override void OnWake() => ShowOthers.Object.IsActive = IsLoggedIn;

    /// <summary>The duel app keeps the player's diaries; without a login there is none.</summary>
    static void LeaveDiary() => LoadScene.Load(IsLoggedIn ? LoadScene.Duel : LoadScene.DiaryLaunch);

    /// <summary>Types out a line, and tells the handler when it is complete.</summary>
    public void ShowActorDialog(Npc handler, Actor actor, Say say)
    {
        HeadFrame.Object.IsActive = true;
        _indicatorArrow.IsActive = false;
        _contentText.KillTweens();
        _contentText.Text = "";
        _textContentRect.AnchoredPosition = _textPlace;
        _textContentRect.Width = _contentText.BubbleSize(say.Content, _textWidth).X;
        _speakerName.Text = say.Actor == DiaryScene.PlayerName ? "我" : say.Actor;
        _headIcon.Sprite = Scene.GetHeadImage(say.Head);
        _contentText.TypeTo(say.Content, say.Content.Length / _typeSpeed).OnUpdate(TextFloating).OnComplete(() =>
        {
            _indicatorArrow.IsActive = true;
            handler.SayCompleted();
        });
    }

    public void CloseDialog()
    {
        _contentText.KillTweens();
        HeadFrame.Object.IsActive = false;
    }

    /// <summary>Scrolls a line that is taller than the frame.</summary>
    void TextFloating()
    {
        float overlap = _textContentRect.Height - HeadFrame.Height;
        if (overlap > 0) _textContentRect.AnchoredPosition = new(0, overlap * 2 + 50);
    }

    public void ShowDiaryOver()
    {
        DiaryOver.Object.IsActive = true;
        DiaryOver.Get<Animator>()!.SetTrigger(_EndAni);
    }

    public void ChangeTitle(string title) => _title.Text = title;

    /// <summary>The room has been asked for already.</summary>
    public void OnOpenRoom()
    {
        ShowOthers.SetWithoutNotify(true);
        _chatBtn.Object.IsActive = true;
    }

    public void OnShowOthersStateChanged(bool isOn)
    {
        _chatBtn.Object.IsActive = isOn;
        if (isOn) Scene.RoomManager?.RequireRoom();
        else
        {
            Scene.RoomManager?.ExitRoom();
            SetNewestChatInfo(null);
            if (_chatPanel.IsVisible) _chatPanel.Hide();
        }
    }

    /// <summary>Shows a line beside the chat button; null hides it.</summary>
    public void SetNewestChatInfo(string? info)
    {
        _chatInfo.IsActive = info is not null;
        if (info is null) return;
        var label = _chatInfo.GetChildComponent<Label>(0)!;
        label.Text = info;
        label.Ellipsis((int)label.RectTransform.Width, MoreChat);
    }

    public void OnReceiveChatMsg(NoticeChatP msg)
    {
        SetNewestChatInfo(ChatText.Preview(msg.Info, Helper.getCfg<ChatEmojiCfgs>(AssetRoot).Length));
        if (_chatPanel.IsVisible) _chatPanel.OnReceiveMsg(msg);
    }

    /// <summary>A name for another player's figure.</summary>
    public Label CreateAgentTitle() => "DiaryAgentTitle".LoadGameObject(AssetRoot).Copy().Get<Label>()!;
}
