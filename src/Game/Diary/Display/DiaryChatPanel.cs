using NetMsg.Journal;

namespace Script.UI.Diary;

/// <summary>The chat of the diary's room, with its newest lines.</summary>
public sealed partial class DiaryChatPanel : Widget
{
    const int _maxChatCount = 20;

    [Stored] Button _closeBtn, _emojiBtn, _sendBtn;
    [Stored] TextField _input;

    /// <summary>Its first template is for the others' lines, the second for one's own.</summary>
    [Stored] ListView _loopList;
    [Stored] ChatEmojiPanel _chatEmojiPanel;
    [Stored, Sound] string _sentSound = "", _receivedSound = "";

    readonly List<(NoticeChatP Line, bool IsNew)> _chatHistories = [];

    protected override void OnCreate()
    {
        _input.CharacterLimit = ChatLimits.Line;
        _loopList.Begin(0, OnGetItemByIndex);
        _closeBtn.Clicked.Add(Hide);
        _sendBtn.Clicked.Add(OnSendBtnClick);
        _emojiBtn.Clicked.Add(OnEmojiBtnClick);
        _chatEmojiPanel.Picked.Add(Send);
    }

    public override void Show()
    {
        base.Show();
        var history = DiaryScene.Current.RoomManager!.ChatHistory;
        _chatHistories.Clear();
        foreach (var line in history.Skip(history.Count - _maxChatCount)) _chatHistories.Add((line, false));
        ShowNewest();
    }

    public override void Hide()
    {
        _chatHistories.Clear();
        _chatEmojiPanel.Hide();
        base.Hide();
    }

    /// <summary>Adds a line that has just arrived.</summary>
    public void OnReceiveMsg(NoticeChatP msg)
    {
        if (_chatHistories.Count >= _maxChatCount) _chatHistories.RemoveRange(0, _chatHistories.Count - _maxChatCount + 1);
        _chatHistories.Add((msg, true));
        ShowNewest();
        if (!IsOwn(msg)) AudioManager.Play(AudioChannelType.Foreground, _receivedSound);
        // A later redraw, such as after scrolling, doesn't let it grow again.
        if (_chatHistories.Count > 0) _chatHistories[^1] = (msg, false);
    }

    static bool IsOwn(NoticeChatP line) => line.PlayerId == Kelvarin.Game.Player.Instance?.PlayerId;

    void ShowNewest()
    {
        _loopList.SetCount(_chatHistories.Count, resetPosition: false);
        _loopList.MoveTo(int.MaxValue);
        _loopList.Refresh();
    }

    ListItem? OnGetItemByIndex(ListView loopList, int index)
    {
        if (index < 0 || index >= _chatHistories.Count) return null;
        var (line, isNew) = _chatHistories[index];
        if (loopList.NewItem(IsOwn(line) ? 1 : 0) is not { } item) return null;
        var bubble = item.Get<HeadDialogItem>()!;
        if (!item.IsInitialized)
        {
            item.IsInitialized = true;
            bubble.Initialize();
            item.Recycled = bubble.Recycle;
        }
        bubble.Refresh(line, isNew);
        return item;
    }

    void OnSendBtnClick()
    {
        _chatEmojiPanel.Hide();
        string line = VisibleText.Of(_input.Text).SensitiveFilter();
        _input.Text = "";
        if (line == "")
        {
            FlyTip.Refuse(Helper.getCfg<Kelvarin.Rules.StringCfg>(AssetRoot).InputInfoNull);
            return;
        }
        Send(line);
        _input.Select();
    }

    void Send(string line)
    {
        _chatEmojiPanel.Hide();
        AudioManager.Play(AudioChannelType.Foreground, _sentSound);
        DiaryScene.Current.RoomManager!.SendChat(line);
    }

    void OnEmojiBtnClick()
    {
        if (_chatEmojiPanel.IsVisible) _chatEmojiPanel.Hide();
        else _chatEmojiPanel.Show();
    }
}
