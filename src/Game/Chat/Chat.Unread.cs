using NetMsg.App;
using NetMsg.Chat;

namespace Kelvarin.Game;

// How far each conversation was read, and which of the player's lines the server hasn't accepted. Both are kept in its draft.
partial class Chat
{
    /// <summary>The player's own lines to friends have this machine's estimate of the server's time.</summary>
    const int ClockTolerance = 2;

    /// <summary>Where lines have arrived that the player hasn't seen yet, not even in the list. They light the app's red dot.</summary>
    readonly HashSet<(ChatType Type, long Id)> _unseen = [];

    static Drafts Drafts => Player.Current.Drafts;

    /// <summary>The name of a conversation's draft.</summary>
    public static string DraftOf((ChatType Type, long Id) conversation) => $"chat {conversation.Type} {conversation.Id}";

    /// <summary>Whether lines have arrived since the conversation was last open, also before this login, or a character has news.</summary>
    public bool IsUnread(RecentContactInfo contact) =>
        contact.Type == RecentContactType.Npc ? HasNews(contact.Id) : contact.Time > Drafts.Find(DraftOf(ConversationOf(contact))).ReadTime;

    /// <summary>The player has seen the newest line.</summary>
    public void MarkRead((ChatType Type, long Id) conversation)
    {
        if (FindRecentContact(conversation) is { } contact && IsUnread(contact))
            Drafts.Change(DraftOf(conversation)).ReadTime = contact.Time;
        MarkSeen(conversation);
    }

    /// <summary>The player has seen in the list where there are new lines. They stay unread.</summary>
    public void MarkAllSeen()
    {
        _unseen.Clear();
        Notifier.ClrNotice(AppType.Chat, ChatNotice.FriendLine);
        Notifier.ClrNotice(AppType.Chat, ChatNotice.RoomLine);
    }

    void MarkSeen((ChatType Type, long Id) conversation)
    {
        if (!_unseen.Remove(conversation) || _unseen.Any(other => other.Type == conversation.Type)) return;
        Notifier.ClrNotice(AppType.Chat, NoticeOf(conversation.Type));
    }

    static (ChatType Type, long Id) ConversationOf(RecentContactInfo contact) => ConversationOf(contact.Type, contact.Id);

    static (ChatType Type, long Id) ConversationOf(RecentContactType type, long id) => (type switch
    {
        RecentContactType.Room => ChatType.Room,
        RecentContactType.Player => ChatType.Friend,
        _ => ChatType.Npc,
    }, id);

    /// <summary>Raises the red dots for what came while the player was away.</summary>
    void OnRecentContacts(List<RecentContactInfo> contacts)
    {
        _hasRecentContacts = true;
        foreach (var contact in contacts)
        {
            // What has happened since the login is newer.
            if (FindRecentContact(ConversationOf(contact)) is not null) continue;
            _recentContactInfos.Add(contact);
            string draft = DraftOf(ConversationOf(contact));
            if (Drafts.Find(draft).ReadTime == 0 && FirstReadTime(contact) is > 0 and var time) Drafts.Change(draft).ReadTime = time;
            // Read while the clock was ahead: until that day, nothing that comes while the player is away would be unread. Or the clock
            // is years behind now, and what is unread stays so.
            if (Drafts.Find(draft).ReadTime > Gate.ServerTime + ClockTolerance)
                Drafts.Change(draft).ReadTime = IsUnread(contact) ? Gate.ServerTime : contact.Time;
            if (contact.Type != RecentContactType.Npc && IsUnread(contact)) RaiseNotice(ConversationOf(contact));
        }
    }

    /// <summary>For a conversation that this machine knows nothing about.</summary>
    static int FirstReadTime(RecentContactInfo contact) => contact.Type switch
    {
        // The player has only just joined, and earlier lines don't count.
        RecentContactType.Room => contact.Time,
        // The history is older than the first draft.
        RecentContactType.Player when Database.GetFriendChatInfos(contact.Id, 0, 1) is [var newest] => newest.Time + ClockTolerance,
        _ => 0,
    };

    /// <summary>Moves the conversation up in the list. A line that the player doesn't see at once raises the red dots.</summary>
    void OnNewLine(RecentContactType type, long id, long sayerId, int time, string text)
    {
        var conversation = ConversationOf(type, id);
        var contact = FindRecentContact(conversation);
        if (sayerId == Player.Current.PlayerId)
            Drafts.Change(DraftOf(conversation)).ReadTime = type == RecentContactType.Player ? time + ClockTolerance : time;
        else if (ChattingTypeId != conversation)
        {
            if (contact is null || !IsUnread(contact)) Drafts.Change(DraftOf(conversation)).ReadTime = time - 1;
            Notifier.Dispatch(NotifierEventType.NewChatInfo);
            RaiseNotice(conversation);
        }
        if (contact is null) AddRecentContact(type, id, time, text);
        else (contact.Time, contact.Message) = (time, text);
    }

    void RaiseNotice((ChatType Type, long Id) conversation)
    {
        _unseen.Add(conversation);
        Notifier.SetNotice(AppType.Chat, NoticeOf(conversation.Type));
    }

    static int NoticeOf(ChatType type) => type == ChatType.Room ? ChatNotice.RoomLine : ChatNotice.FriendLine;

    /// <summary>Keeps a line that is being sent. An emoji isn't worth it: it would come back as its code.</summary>
    static void KeepUnanswered((ChatType Type, long Id) conversation, string line)
    {
        bool isEmoji = ChatText.EmojiOf(line, Player.Current.Cfg<ChatEmojiCfgs>().Length) > 0;
        Drafts.Change(DraftOf(conversation)).Unanswered.Add(isEmoji ? "" : line);
    }
}
