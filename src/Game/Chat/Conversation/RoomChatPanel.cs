using NetMsg.Chat;

namespace Kelvarin.Game;

/// <summary>The conversation of a room, with the way to its settings.</summary>
public sealed partial class RoomChatPanel : ChatPanel
{
    int _roomId;

    /// <summary>Null until it has loaded, and for a room that is gone.</summary>
    RoomInfo? _roomInfo;
    RoomMissBox? _missBox;

    public override NotifierEventType AttentionEvents => NotifierEventType.RoomInfoUpdate;

    protected override (ChatType Type, long Id) Conversation => (ChatType.Room, _roomId);
    protected override int LineCount => Chat.GetRoomChatInfosCount(_roomId);

    protected override string Title => _roomInfo is { } room
        ? string.Format(StrCfg.RoomChatTitle, room.Name, room.MemberNum)
        : DynamicCaches.GetRoomCache(_roomId).Name;

    GroupSetting GroupSetting => field ??= this.Instantiate<GroupSetting>(Manager.ScreenParent);
    MainSetting MainSetting => field ??= this.Instantiate<MainSetting>(Manager.ScreenParent);

    public void Display(int roomId)
    {
        (_roomId, _roomInfo) = (roomId, null);
        Open();
    }

    public override void OnResume()
    {
        if (Chat.IsInRoom(_roomId)) base.OnResume();
        else FrameStack.Close(this);
    }

    /// <summary>Tells the player that the room has been deleted, if the server has said so.</summary>
    public void OnRoomDelete()
    {
        _roomInfo = null;
        if (Chat.GetRecommendInfo(_roomId) is not { } recommends || _missBox is { IsVisible: true }) return;
        // The box covers the input, which must not keep the keyboard.
        World.Part<PointerEvents>().Select(null);
        _missBox ??= this.Instantiate<RoomMissBox>(Manager.Object);
        _missBox.Display(_roomId, recommends);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Manager.TitleArea.AddSetCallBack(OnSettingClick);
        Manager.TitleArea.ShowWidget(TitleWidget.Set);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _missBox.Live()?.Hide();
        ChatManager.Instance?.TitleArea.HideAllWidgets();
    }

    protected override async CoroutineTask<bool> LoadNewest(AwaitScope refresh)
    {
        _roomInfo = await Chat.GetRoomInfoAsync(_roomId).While(refresh);
        if (_roomInfo is null)
        {
            OnRoomDelete();
            return false;
        }
        RefreshTitle();
        await Chat.RefreshRoomChatInfosOpen(_roomId);
        return true;
    }

    protected override CoroutineTask LoadOlder() => Chat.RefreshRoomChatInfosDrag(_roomId);

    /// <summary>The line comes back as a push.</summary>
    protected override void Send(string text) => Chat.SendRoomMsgReq(_roomId, text);

    protected override void OnMessage(IUnPackable message)
    {
        switch (message)
        {
            case NoticeRoomMsgP line when line.RoomId == _roomId:
                OnLineAdded(line.Info.PlayerId);
                break;
            case NoticeJoinRoomP join when join.RoomId == _roomId:
            case NoticeExitP exit when exit.RoomId == _roomId:
                OnLineAdded(sayerId: 0);
                RefreshTitle();
                break;
            case NoticeChgRoomStrOpP change when change.RoomId == _roomId:
                RefreshTitle();
                break;
            case NoticeDeleteRoomP deletion when deletion.RoomId == _roomId:
                OnRoomDelete();
                break;
        }
    }

    protected override ListItem? OnGetItemByIndex(int index) => Chat.GetRoomChatData(_roomId, index) switch
    {
        null => null,
        RoomChatData line => ShowLine(line, index),
        JoinRoom join => ShowTip(ChatCfg.Str.JoinInMessage, join.PlayerId),
        ExitRoom exit => ShowTip(ChatCfg.Str.ExitMessage, exit.PlayerId),
        var other => throw new InvalidDataException($"a room can't show a {other.GetType().Name}"),
    };

    ListItem ShowLine(RoomChatData line, int index)
    {
        var bubble = NewBubble(line.SayerId);
        line.IsNew &= IsArriving(index);
        bubble.Refresh(line, isRoomOwner: line.SayerId == _roomInfo?.Owner);
        line.IsNew = false;
        return bubble.LoopListitem;
    }

    ListItem ShowTip(string format, long playerId)
    {
        var item = LoopList.NewItem(nameof(TextTipItem).Prefab())!;
        item.Get<TextTipItem>()!.DisplayAbout(playerId, format);
        return item;
    }

    async void OnSettingClick()
    {
        // The record may still be on its way.
        var room = await Chat.GetRoomInfoAsync(_roomId).While(this);
        if (room is null || room.RoomId != _roomId || !IsRunning) return;
        if (room.Owner == Player.Current.PlayerId) MainSetting.Display(_roomId);
        else GroupSetting.Display(_roomId);
    }
}
