using NetMsg.App;
using NetMsg.Chat;

namespace Kelvarin.Game;

partial class Player
{
    public Chat Chat { get; } = new();
}

public enum ChatType { None = -1, Friend, Room, Npc }

/// <summary>The bits of the chat app's red dot.</summary>
public static class ChatNotice
{
    public const int Invite = 0, FriendLine = 1, RoomLine = 2, Character = 3;
}

/// <summary>
/// The chat app's model: conversations, rooms, invitations, the friends circle and the square. Screens read its lists and don't keep them.
/// </summary>
public sealed partial class Chat() : ServerModule(ModuleEnum.Chat)
{
    readonly List<RecentContactInfo> _recentContactInfos = [];

    /// <summary>The server has sent the recent contacts of before this login.</summary>
    bool _hasRecentContacts;

    /// <summary>The open conversation, whose new lines raise no red dot.</summary>
    public (ChatType Type, long Id) ChattingTypeId { get; private set; } = (ChatType.None, 0);

    /// <summary>What the app's level allows.</summary>
    public static ChatCfg.LevelLimit Limits => Cfg.LvlLimts[AppLevel];

    static int AppLevel => Math.Max(App.DefaultLevel, Player.Current.AppSets.GetAppLevelByCfgId((int)AppType.Chat));

    static ChatCfg Cfg => Player.Current.Cfg<ChatCfg>();

    /// <summary>Completes a refusal because of <see cref="Limits"/>: an upgrade helps too, unless the app is at its top level.</summary>
    public static string OrUpgrade(string refusal) =>
        AppLevel < Cfg.LvlLimts.Count ? refusal + Player.Current.Cfg<StringCfg>().OrUpgradeChat : refusal;

    public void ChattingWith(ChatType type, long id) => ChattingTypeId = (type, id);

    /// <param name="lastMessage">What the recent contacts show for a story character; ignored for other conversations.</param>
    public void ExitChatting(string? lastMessage)
    {
        if (ChattingTypeId.Type == ChatType.Npc && FindRecentContact(ChattingTypeId) is { } contact)
            (contact.Time, contact.Message) = (Gate.ServerTime, lastMessage ?? "");
        ChattingTypeId = (ChatType.None, 0);
    }

    public override void OnLogin()
    {
        Gate.Send(new GetNpcChatInfoQ());
        Gate.Send(new GetRecentContactInfoQ());
    }

    /// <summary>The conversations with their latest lines, newest first.</summary>
    public async CoroutineTask<IEnumerable<RecentContactInfo>> GetRecentChatInfosAsync()
    {
        if (!_hasRecentContacts) await Gate.SendAsync(new GetRecentContactInfoQ());
        return [.. _recentContactInfos.OrderByDescending(contact => contact.Time)];
    }

    public void AddRecentContact(NpcConfig npc) => AddRecentContact(RecentContactType.Npc, npc.Id, Gate.ServerTime, npc.LastMsg);

    /// <summary>Adds a room that the player has just joined; its earlier lines don't count as unread.</summary>
    public void AddRecentContact(RoomInfo roomInfo)
    {
        AddRecentContact(RecentContactType.Room, roomInfo.RoomId, Gate.ServerTime, "");
        MarkRead((ChatType.Room, roomInfo.RoomId));
    }

    void AddRecentContact(RecentContactType type, long id, int time, string message)
    {
        if (FindRecentContact(ConversationOf(type, id)) is null) _recentContactInfos.Add(new(type, id, time, message));
    }

    public void RemoveRecentContact(RecentContactType type, long id)
    {
        int removed = _recentContactInfos.RemoveAll(contact => contact.Type == type && contact.Id == id);
        MarkSeen(ConversationOf(type, id));
        // The list may be open: the other side has ended the friendship.
        if (removed > 0) Notifier.Dispatch(NotifierEventType.NewChatInfo);
    }

    RecentContactInfo? FindRecentContact((ChatType Type, long Id) conversation) =>
        _recentContactInfos.Find(contact => ConversationOf(contact) == conversation);

    public void SendGiftToNpc(int giftId)
    {
        Player.Current.WishMission.RemoveGift(giftId);
        Gate.Send(new SendGiftToNpcQ(giftId));
    }

    public void NpcSendGift(int giftId)
    {
        _ = Player.Current.WishMission.AddGift(giftId);
        Gate.Send(new NpcSendGiftQ(giftId));
    }

    public override void DayRefresh() => (_barrageCount, _circleTimes) = (Cfg.DailyBarrageTimes, Cfg.DailyCircleTimes);

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetChatInfoP info:
                (_rooms, _barrageCount, _circleTimes) = (info.Rooms, info.BarrageCount, info.CircleTimes);
                break;
            case GetRecentContactInfoP recent when !_hasRecentContacts:
                OnRecentContacts(recent.Infos);
                break;
            case GetNpcChatInfoP talks:
                // A talk that is already known may have moved on.
                foreach (var talk in talks.Infos) _chatNpcs.TryAdd(talk.NpcId, new(talk));
                break;
            case StoryStepsP queue:
                _steps.AddRange(queue.Steps);
                break;
            case GetFriendCircleP page:
                AddCirclePage(page.Infos);
                break;
            case HitRewardP reward:
                Player.Current.ModifyDiamond(reward.Diamond);
                break;
            default:
                DispatchFriendMessage(msg, request);
                DispatchRoomMessage(msg);
                DispatchInviteMessage(msg);
                break;
        }
    }

    /// <summary>The lists hold the newest entry first; screens count from the oldest.</summary>
    static T? FromOldest<T>(List<T>? entries, int index) where T : class =>
        entries is not null && index >= 0 && index < entries.Count ? entries[entries.Count - 1 - index] : null;
}
