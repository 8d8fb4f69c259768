using NetMsg.App;
using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>The chat app's overview of rooms and conversations, and system notices for all players.</summary>
sealed class ChatModule : Module
{
    SystemNoticeInfo? _notice;

    /// <summary>What the player's level of the chat app allows.</summary>
    public ChatCfg.LevelLimit LimitsOf(Player player) =>
        Table<ChatCfg>().LvlLimts[player.Get<PlayerApps>().LimitLevelOf(AppType.Chat)];

    public GetChatInfoP GetInfo(Player player, GetChatInfoQ _)
    {
        var posts = World.Module<PostModule>();
        return new([.. player.Get<PlayerChat>().Rooms.Keys], posts.ShotsLeft(player), posts.PostsLeft(player));
    }

    /// <summary>A conversation from an evening on which the clock was ahead would stay on top of the list until that day.</summary>
    public override void LimitWaits(Player player)
    {
        var lines = player.Get<PlayerChat>().LastLines;
        foreach (long friendId in lines.Keys) lines[friendId] = lines[friendId].Correct(World.Now);
    }

    public GetRecentContactInfoP GetRecentContacts(Player player, GetRecentContactInfoQ _)
    {
        var chat = player.Get<PlayerChat>();
        var contacts = new List<RecentContactInfo>();
        foreach (var (friendId, line) in chat.LastLines) contacts.Add(new(RecentContactType.Player, friendId, line.Time, line.Text));
        foreach (var (roomId, joinTime) in chat.Rooms)
        {
            var line = World.Module<RoomModule>().Stored(roomId).LastLine;
            contacts.Add(new(RecentContactType.Room, roomId, line.Text == "" ? joinTime : line.Time, line.Text));
        }
        contacts.AddRange(World.Module<CharacterModule>().GetContacts(player));
        return new(contacts);
    }

    [Command("shows a notice on every home page for some minutes")]
    public void Announce(string notice, int minutes)
    {
        _notice = new(notice, World.Now, World.Now + minutes * 60);
        foreach (var player in World.Online) player.Push(new NewSystemNoticeP(_notice));
    }

    public void PushNotice(Player player, CheckSystemNoticeQ _)
    {
        if (_notice is { } notice && notice.EndTime >= World.Now) player.Push(new NewSystemNoticeP(notice));
    }
}
