using Kelvarin.Game.NpcChat;

namespace Kelvarin.Game;

/// <summary>
/// The conversation with a story character. It walks the character's dialogue graph at the pace of a real chat. The place in the graph is
/// stored before each step, so the screen can be closed and opened again at any line.
/// </summary>
public sealed partial class ChatNpcPanel : ChatFrame
{
    [Stored] ListView _loopList;

    /// <summary>The two replies.</summary>
    [Stored, Child<Button>(0), Child<Button>(1)] SceneObject _chooseBar;
    [Stored] SendGiftWidget _sendGiftWidget;
    [Stored, Sound] string _sentSound = "", _receivedSound = "";

    /// <summary>Typing pauses and absences. It stops when the screen closes, and the step runs again the next time.</summary>
    readonly TimerValueRef _pause = new();
    List<NpcChatRecord> _chatRecords = [];
    NpcInfo? _npcInfo;
    DialogueTree _dialogueTree = null!;

    /// <summary>Whose voice line played last; null when it has ended.</summary>
    public NpcChatHeadDialogItem? LastPlayVoiceItem { get; set; }

    public PicturePanel PicturePanel => field.Live() ?? (field = this.Instantiate<PicturePanel>(Manager.Object));

    public IReadOnlyList<NpcChatRecord> ChatRecords => _chatRecords;

    /// <summary>Setting it goes on from that node.</summary>
    public int CurrentNodeId
    {
        get => Talk.NodeId;
        private set => ActCurrentNode(value);
    }

    protected override string Title => Speaker.Name;

    NpcInfo Talk => _npcInfo ?? throw new InvalidOperationException("no conversation is open");
    NpcConfig Speaker => Helper.getCfg<NpcCfgs>(AssetRoot)[Talk.NpcId]!;

    public async void Display(int npcId)
    {
        if (Helper.getCfg<NpcCfgs>(AssetRoot)[npcId] is not { } npc) return;
        var opener = FrameStack.Top;
        var talk = await Chat.GetNpcChatInfos(npcId).While(this) ?? Chat.BeginNpcChat(npc);
        if (FrameStack.Top != opener) return;
        if (talk != _npcInfo)
        {
            _chatRecords = [];
            _loopList.SetCount(0);
        }
        _npcInfo = talk;
        Open();
    }

    /// <summary>A call or another screen has covered the conversation.</summary>
    public override void OnResume() => Open();

    public void SendGift(int giftId)
    {
        var gift = Helper.getCfg<GiftItemCfg>(AssetRoot)[giftId]!;
        AudioManager.Play(AudioChannelType.Foreground, _sentSound);
        AddTip(ChatCfg.Str.LoginMessage);
        SwitchToDialog(gift.ActiveDialog, gift.NodeId);
        ActCurrentNode(Talk.NodeId);
        Chat.SendGiftToNpc(giftId);
    }

    protected override void OnCreate()
    {
        for (int i = 0; i < 2; i++)
        {
            int index = i;
            ReplyButton(i).Clicked.Add(() => OnChoiceSelected(index));
        }
        _loopList.Begin(0, (_, index) => OnGetItemByIndex(index), ListViewExtension.MinimalBuffer);
    }

    /// <summary>Drops the step under way, which changes nothing before it is done.</summary>
    protected override void OnDisable()
    {
        base.OnDisable();
        _pause.Stop();
        _chooseBar.IsActive = false;
        _sendGiftWidget.HideBox();
        LastPlayVoiceItem.Live()?.StopVoice();
        if (Player.Instance?.Chat is { ChattingTypeId.Type: ChatType.Npc } chat) chat.ExitChatting("");
    }

    void Open()
    {
        Show();
        RefreshTitle();
        Chat.ChattingWith(ChatType.Npc, Talk.NpcId);
        InitDialogData();
    }

    async void InitDialogData()
    {
        _pause.Stop();
        SwitchToDialog(Talk.Tree, Talk.NodeId);
        if (_chatRecords.Count == 0) _chatRecords = NpcChatHistory.Rebuild(_dialogueTree, Talk, Speaker, ChatCfg.Str);
        ShowLastLine();

        // The character has been away since an earlier visit, or still is.
        if (_dialogueTree.Item(Talk.NodeId) is Offline away && Talk.OfflineTime != 0)
        {
            AddOfflineTip();
            int end = Talk.OfflineTime;
            if (new Cooldown((int)away.Time).Limit(ref end, Gate.ServerTime)) Talk.OfflineTime = end;
            int remaining = end - Gate.ServerTime;
            if (remaining > 0) await this.Delay(remaining, _pause);
            Return(away);
            return;
        }
        // An earlier version moved talks on during an absence.
        if (Talk.OfflineTime != 0) Talk.OfflineTime = 0;
        ActCurrentNode(Talk.NodeId);
    }

    /// <summary>Loads a graph. A talk that is already in it stays where it is.</summary>
    void SwitchToDialog(string dialogName, int nodeId)
    {
        _dialogueTree = DialogueTree.Load(dialogName, AssetRoot);
        bool isThere = Talk.Tree == dialogName && Talk.NodeId != 0;
        Talk.Tree = dialogName;
        Talk.NodeId = _dialogueTree.Resume(isThere ? Talk.NodeId : nodeId);
    }

    void ActCurrentNode(int nodeId)
    {
        Talk.NodeId = nodeId;
        if (IsVisible && _dialogueTree.Item(nodeId) is INpcChatNode node) node.Execute(this);
    }

    void OnChoiceSelected(int index)
    {
        if (_dialogueTree.Item(Talk.NodeId) is not Branch choice) return;
        _chooseBar.IsActive = false;
        Talk[Talk.NodeId] = index;
        AudioManager.Play(AudioChannelType.Foreground, _sentSound);
        AddRecord(NpcChatRecord.OfReply(choice, index, isNew: true));
        CurrentNodeId = choice.GetNextId(index);
    }

    void AddTip(string format) => AddRecord(NpcChatRecord.OfTip(format, Speaker));

    void AddOfflineTip()
    {
        if (_chatRecords is not [.., { IsTip: true }]) AddTip(ChatCfg.Str.OfflieMessage);
    }

    void AddRecord(NpcChatRecord record)
    {
        _chatRecords.Add(record);
        ShowLastLine();
    }

    /// <summary>Scrolls to the last line. Call it whenever the bar below has grown.</summary>
    public void ShowLastLine() => _loopList.SetItemCount(_chatRecords.Count, moveToLast: true);

    Button ReplyButton(int index) => _chooseBar.GetChildComponent<Button>(index)!;

    ListItem? OnGetItemByIndex(int index)
    {
        if ((uint)index >= (uint)_chatRecords.Count) return null;
        var record = _chatRecords[index];
        if (record.IsTip)
        {
            var tip = _loopList.NewItem(nameof(TextTipItem).Prefab())!;
            tip.Get<TextTipItem>()!.Display(record.Content);
            return tip;
        }
        bool isOwn = record.SayId == Player.Current.PlayerId;
        var item = _loopList.NewItem(ChatCfg.NpcDialogItems[isOwn ? 1 : 0].Prefab())!;
        var bubble = item.Get<NpcChatHeadDialogItem>()!;
        if (!item.IsInitialized)
        {
            item.IsInitialized = true;
            item.Recycled = bubble.Recycle;
            bubble.Initialize();
        }
        bubble.Refresh(record);
        record.IsNew = false;
        return item;
    }
}
