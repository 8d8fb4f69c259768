using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>The conversation with one friend.</summary>
public sealed partial class FriendChatPanel : ChatPanel
{
    long _friendId;

    public override ModuleEnum ModuleEnum => ModuleEnum.Chat | ModuleEnum.Phone;
    public override NotifierEventType AttentionEvents => NotifierEventType.PlayerInfoUpdate;

    protected override (ChatType Type, long Id) Conversation => (ChatType.Friend, _friendId);
    protected override int LineCount => Chat.GetFriendChatInfosCount(_friendId);
    protected override string Title => string.Format(StrCfg.FriendChatTitle, DynamicCaches.GetPlayerCache(_friendId).Name);

    /// <summary>Opens the conversation. If that player is no longer a friend, it forgets and closes it instead.</summary>
    public async void Display(long friendId)
    {
        var opener = FrameStack.Top;
        var contacts = await Player.Current.Phone.GetContactInfosAsync().While(this.BeginRefresh());
        if (FrameStack.Top != opener) return;
        if (!contacts.Contains(friendId))
        {
            Chat.DeleteFriendChatRecord(friendId);
            FrameStack.Close(this);
            ShowCaution(StrCfg.NotFriend);
            return;
        }
        _friendId = friendId;
        Open();
    }

    /// <summary>The friendship may have ended while another screen covered this one.</summary>
    public override void OnResume() => Display(_friendId);

    protected override async CoroutineTask<bool> LoadNewest(AwaitScope refresh)
    {
        await Chat.RefreshFriendChatInfos(_friendId, isDragEnd: false);
        return true;
    }

    protected override CoroutineTask LoadOlder() => Chat.RefreshFriendChatInfos(_friendId, isDragEnd: true);

    protected override async void Send(string text)
    {
        long friendId = _friendId;
        var reply = await Chat.SendChatInfoAsync(friendId, text).While(this);
        if (reply.Result != SendChatInfoResult.Success)
        {
            if (friendId == _friendId) RestoreDraft();
            ShowCaution(RefusalOf(reply.Result));
        }
        else if (friendId == _friendId) OnLineAdded(Player.Current.PlayerId);
    }

    protected override void OnMessage(IUnPackable message)
    {
        switch (message)
        {
            case NoticeChatInfoP line when line.FriendId == _friendId:
                OnLineAdded(_friendId);
                break;
            case NoticeBeDeleteP deletion when deletion.PlayerId == _friendId:
                // The model has deleted the lines. What the player is typing stays.
                LoopList.SetCount(0);
                _ = SimpleMsgBox.Instance.DisplayCaution(StrCfg.NotFriend, isAutoHide: false);
                break;
        }
    }

    protected override ListItem? OnGetItemByIndex(int index)
    {
        if (Chat.GetFriendChatInfoByIndex(_friendId, index) is not { } line) return null;
        var bubble = NewBubble(line.SayerId);
        line.IsNew &= IsArriving(index);
        bubble.Refresh(line);
        line.IsNew = false;
        return bubble.LoopListitem;
    }

    string RefusalOf(SendChatInfoResult result) => result switch
    {
        SendChatInfoResult.TargetInBlack => StrCfg.TargetInBlack,
        SendChatInfoResult.InBlack => StrCfg.InBlack,
        _ => StrCfg.NotFriend,
    };
}
