using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>Lists the public rooms of one type, a page at a time, and joins them.</summary>
public sealed partial class FindGroup : ChatFrame
{
    const int PageSize = 10;

    /// <summary>The tab at index i stands for the room type i + 1.</summary>
    [Stored] public TabBar MenuTabBar;

    /// <summary>Shown when there is no room of the chosen type.</summary>
    [Stored] public Label Hint;
    [Stored] ListView _loopList;
    [Stored] Label _notice;

    readonly List<RoomSearchInfo> _rooms = [];
    int _type, _page;
    bool _hasMoreRooms;

    /// <summary>The room that the player tapped last.</summary>
    public RoomSearchInfo? SearchInfo { get; private set; }

    protected override string Title => StrCfg.FindGroup;

    /// <summary>Joins a room and opens it, or tells the player why not. The chat app must be open.</summary>
    public static async CoroutineTask JoinRoomAsync(int roomId)
    {
        var manager = ChatManager.Current;
        var (texts, opener) = (manager.StrCfgs, FrameStack.Top);
        if (await Chat.CountLivingRoomsAsync() >= Chat.Limits.GroupsNum)
        {
            ShowCaution(Chat.OrUpgrade(texts.JRFull));
            return;
        }
        var result = await Chat.JoinRoomAsync(roomId);
        if (result == JoinRoomResult.Again) ShowCaution(texts.AddAgain);
        else if (result == JoinRoomResult.Full) ShowCaution(texts.Full);
        else if (result != JoinRoomResult.Success) ShowCaution(texts.JRInvalid);
        // After a call, the phone app may lie over the chat.
        else if (FrameStack.Top == opener && opener is ChatFrame) manager.RoomChatPanel.Display(roomId);
    }

    /// <summary>Opens a room that the player is in, and otherwise asks whether to join it.</summary>
    public async void OnRoomClick(RoomSearchInfo room)
    {
        SearchInfo = room;
        var joined = await Chat.GetRoomsAsync().While(this);
        if (joined.Contains(room.RoomId)) Manager.RoomChatPanel.Display(room.RoomId);
        else _ = SimpleMsgBox.Instance.DisplayCancel(StrCfg.JoinGroup, () => _ = JoinRoomAsync(room.RoomId));
    }

    protected override void OnCreate()
    {
        MenuTabBar.OnSelected = OnTabSelected;
        _loopList.Begin<GroupListItem>(0, (row, index) => row.DisPlay(_rooms[index]), row => row.Initialize(this));
        _loopList.EndNear.Add(LoadMore);
    }

    protected override void OnWake() => _notice.Text = StrCfg.FindGroupNotice;

    protected override void OnEnable()
    {
        base.OnEnable();
        MenuTabBar.RefreshDefault();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _type = 0;
    }

    void OnTabSelected(TabItem tab)
    {
        int type = tab.Object.SiblingIndex + 1;
        if (type == _type) return;
        _type = type;
        _loopList.SetCount(0);
        _rooms.Clear();
        Hint.Object.IsActive = false;
        LoadPage(0);
    }

    void LoadMore()
    {
        if (_hasMoreRooms && Player.Instance is not null) LoadPage(_page + 1);
    }

    async void LoadPage(int page)
    {
        (_page, _hasMoreRooms) = (page, false);
        var reply = await Chat.SearchRoomAsync(_type, PageSize, page).While(this.BeginRefresh());
        _hasMoreRooms = reply.Rooms.Count == PageSize;
        _rooms.AddRange(reply.Rooms);
        _loopList.SetCount(_rooms.Count, resetPosition: page == 0);
        Hint.Object.IsActive = _rooms.Count == 0;
    }
}
