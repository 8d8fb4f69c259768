namespace Kelvarin.Game;

/// <summary>
/// What the friend chat and the room chat share: the list of bubbles, the input bar and the emoji picker. The lines belong to the chat
/// model; the list always takes its count from there.
/// </summary>
public abstract partial class ChatPanel : ChatFrame, IMessageListener, INotifierEventListener
{
    [Stored] public TextField Input;
    [Stored] public Button SendBt;
    [Stored] public ListView LoopList;
    [Stored] public ChatEmojiPanel ChatEmojiPanel;
    [Stored] SceneObject _mainObj, _emptyHint;
    [Stored] Button _enojiBt;

    /// <summary>A place for further actions. There are none, so the templates leave it out.</summary>
    [Stored] Button? _moreBt;
    [Stored, Sound] string _sentSound = "", _receivedSound = "";

    bool _isLoaded, _isLoadingOlder, _isLineArriving;

    /// <summary>A call or another screen has interrupted the typing, which goes on when the conversation is back.</summary>
    bool _wasTyping;

    public virtual ModuleEnum ModuleEnum => ModuleEnum.Chat;
    public abstract NotifierEventType AttentionEvents { get; }

    protected abstract (ChatType Type, long Id) Conversation { get; }

    /// <summary>The number of entries that the model holds for this conversation.</summary>
    protected abstract int LineCount { get; }

    string Draft => Chat.DraftOf(Conversation);

    bool IsOpenConversation => Player.Instance?.Chat.ChattingTypeId == Conversation;
    bool ShowsLastLine => LoopList.Count == 0 || LoopList.ShownItem(LoopList.Count - 1) is not null;

    public override void Show()
    {
        _mainObj.IsActive = true;
        base.Show();
    }

    public override void Hide()
    {
        Input.SetWithoutNotify("");
        ChatEmojiPanel.Hide();
        _mainObj.IsActive = false;
        base.Hide();
    }

    public override void OnPause()
    {
        _wasTyping = Input.IsEditing;
        base.OnPause();
    }

    /// <summary>Lines may have arrived while another screen covered this one.</summary>
    public override void OnResume() => Open();

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable iUnPackable)
    {
        if (IsRunning) OnMessage(iUnPackable);
    }

    /// <summary>A name may have become known.</summary>
    public void DispatchEvent(NotifierEvent e)
    {
        if (IsRunning && Player.Instance is not null) RefreshTitle();
    }

    public void OnEmojiClick()
    {
        if (!IsOpenConversation) return;
        bool staysAtEnd = ShowsLastLine;
        if (ChatEmojiPanel.IsVisible) ChatEmojiPanel.Hide();
        else ChatEmojiPanel.Show();
        if (staysAtEnd) LoopList.MoveTo(int.MaxValue);
    }

    public void OnSendClick()
    {
        if (!IsOpenConversation) return;
        ChatEmojiPanel.Hide();
        string text = VisibleText.Of(Input.Text).SensitiveFilter();
        // Emptied before the reply, so that a second press can't send the line again.
        Input.Text = "";
        Input.CharacterLimit = ChatLimits.Line;
        if (text == "")
        {
            ShowCaution(StrCfg.InputInfoNull);
            return;
        }
        AudioManager.Play(AudioChannelType.Foreground, _sentSound);
        while (text != "")
        {
            string line = Characters.Shorten(text, ChatLimits.Line);
            Send(line);
            text = text[line.Length..].TrimStart();
        }
        Input.Select();
    }

    /// <summary>Sends a line. If the server doesn't take it, its text returns to the conversation's draft.</summary>
    protected abstract void Send(string text);

    /// <summary>Handles a message of <see cref="ModuleEnum"/>, after the model has. Called only while the screen is on top.</summary>
    protected abstract void OnMessage(IUnPackable message);

    /// <summary>Loads the newest lines into the model; false if there is no such conversation any more.</summary>
    protected abstract CoroutineTask<bool> LoadNewest(AwaitScope refresh);

    protected abstract CoroutineTask LoadOlder();

    protected abstract ListItem? OnGetItemByIndex(int index);

    protected override void OnCreate()
    {
        _enojiBt.Clicked.Add(OnEmojiClick);
        SendBt.Clicked.Add(OnSendClick);
        ChatEmojiPanel.Picked.Add(OnEmojiPicked);
        Input.KeepDraft(() => Draft);
        Input.EndEdit.Add(text => Input.SetWithoutNotify(text.SensitiveFilter()));
        LoopList.Begin(0, (_, index) => Player.Instance is null ? null : OnGetItemByIndex(index), ListViewExtension.MinimalBuffer);
        LoopList.StartNear.Add(ShowOlder);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (IsOpenConversation) Chat.ExitChatting(null);
    }

    /// <summary>Shows the screen at the newest line of <see cref="Conversation"/>.</summary>
    protected async void Open()
    {
        (_isLoaded, _isLoadingOlder) = (false, false);
        _emptyHint.IsActive = false;
        LoopList.SetCount(0);
        Show();
        RestoreDraft();
        if (_wasTyping) Input.Select();
        _wasTyping = false;
        RefreshTitle();
        Chat.ChattingWith(Conversation.Type, Conversation.Id);

        var refresh = this.BeginRefresh();
        if (!await LoadNewest(refresh).While(refresh)) return;
        _isLoaded = true;
        ShowLines(moveToLast: true);
    }

    /// <summary>Lines that couldn't be sent stand before what was typed since, so the text may be too long for one line.</summary>
    protected void RestoreDraft()
    {
        Input.CharacterLimit = Math.Max(ChatLimits.Line, Player.Current.Drafts[Draft].Length);
        Input.RestoreDraft(Draft);
    }

    /// <summary>Shows a line that the model has just recorded. A player who is reading older lines isn't pulled down by others.</summary>
    protected void OnLineAdded(long sayerId)
    {
        if (!_isLoaded || !IsRunning) return;
        bool isOwn = sayerId == Player.Current.PlayerId;
        if (!isOwn && sayerId != 0) AudioManager.Play(AudioChannelType.Foreground, _receivedSound);
        _isLineArriving = true;
        ShowLines(moveToLast: isOwn || ShowsLastLine && !LoopList.IsDragging);
        _isLineArriving = false;
    }

    /// <summary>
    /// Whether a line's bubble should grow in. Stored lines keep their "new" mark, so it counts only at the moment of arrival.
    /// </summary>
    protected bool IsArriving(int index) => _isLineArriving && index == LoopList.Count - 1;

    protected HeadDialogItem NewBubble(long sayerId)
    {
        bool isOwn = sayerId == Player.Current.PlayerId;
        var item = LoopList.NewItem(ChatCfg.DialogItems[isOwn ? 1 : 0].Prefab())!;
        var bubble = item.Get<HeadDialogItem>()!;
        if (item.IsInitialized) return bubble;
        item.IsInitialized = true;
        item.Recycled = bubble.Recycle;
        bubble.Initialize();
        return bubble;
    }

    void OnEmojiPicked(string line)
    {
        if (!IsOpenConversation) return;
        ChatEmojiPanel.Hide();
        AudioManager.Play(AudioChannelType.Foreground, _sentSound);
        Send(line);
    }

    void ShowLines(bool moveToLast)
    {
        Chat.MarkRead(Conversation);
        LoopList.SetItemCount(LineCount, moveToLast);
        _emptyHint.IsActive = LineCount == 0;
    }

    /// <summary>Loads the page before the oldest loaded line.</summary>
    async void ShowOlder()
    {
        if (!_isLoaded || _isLoadingOlder || Player.Instance is null) return;
        _isLoadingOlder = true;
        await LoadOlder().While(this.BeginRefresh());
        _isLoadingOlder = false;
        LoopList.Prepend(LineCount - LoopList.Count);
    }
}
