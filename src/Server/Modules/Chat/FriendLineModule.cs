using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>
/// Lines between friends. A line stays in the recipient's inbox until the client has stored it: the client acknowledges each push and
/// each page of offline lines, in the order of their arrival. The next login gets the rest again, and the client skips those it has.
/// </summary>
sealed class FriendLineModule : Module
{
    const int MaxWaitingPerFriend = 500;

    public SendChatInfoP Send(Player player, SendChatInfoQ request)
    {
        var phones = World.Module<PhoneModule>();
        if (phones.Blocks(player.Id, request.PlayerId)) return new(SendChatInfoResult.TargetInBlack);
        if (phones.Blocks(request.PlayerId, player.Id)) return new(SendChatInfoResult.InBlack);
        var line = new DatedText(PlayerText.Sanitize(request.Info, ChatLimits.Line), World.Now);
        if (line.Text == "" || !player.Get<PlayerPhone>().Friends.Contains(request.PlayerId)) return new(SendChatInfoResult.NotFriend);

        if (Bots.Find(request.PlayerId) is { } bot) World.Module<ChatBotModule>().OnLine(player, bot, line.Text);
        else if (!Deliver(World.FindPlayer(request.PlayerId)!, player.Id, line)) return new(SendChatInfoResult.InBlack);
        player.Get<PlayerChat>().LastLines[request.PlayerId] = line.Preview();
        return new(SendChatInfoResult.Success);
    }

    /// <summary>Keeps a line and pushes it if the player is online. Returns false if too many from this sender are waiting.</summary>
    public static bool Deliver(Player player, long senderId, DatedText line)
    {
        if (Keep(player, senderId, line) is not { } kept) return false;
        if (!player.IsOnline) return true;
        kept.DeliveryNumber = NextDeliveryNumber(player);
        player.Push(new NoticeChatInfoP(senderId, new(line.Text, line.Time)));
        return true;
    }

    /// <summary>Keeps a line for the player to fetch. Returns null if too many from this sender are waiting.</summary>
    public static InboxLine? Keep(Player player, long senderId, DatedText line)
    {
        var inbox = player.Get<PlayerInbox>().Lines;
        if (inbox.Count(waiting => waiting.SenderId == senderId) >= MaxWaitingPerFriend) return null;
        inbox.Add(new() { SenderId = senderId, Text = line.Text, Time = line.Time });
        player.Get<PlayerChat>().LastLines[senderId] = line.Preview();
        return inbox[^1];
    }

    public GetFriendOfflineChatInfoP Fetch(Player player, GetFriendOfflineChatInfoQ request)
    {
        var lines = LinesFrom(player, request.FriendId).Where(line => line.DeliveryNumber == 0).Take(ChatLimits.OfflinePage).ToList();
        int number = NextDeliveryNumber(player);
        foreach (var line in lines) line.DeliveryNumber = number;
        return new(lines.ConvertAll(line => new FriendChatInfo(line.Text, line.Time)));
    }

    /// <summary>Drops the lines of the oldest delivery from this friend.</summary>
    public void Acknowledge(Player player, GetFriendOfflineChatAckQ request)
    {
        int? oldest = LinesFrom(player, request.FriendId).Where(line => line.DeliveryNumber != 0).Min(line => (int?)line.DeliveryNumber);
        player.Get<PlayerInbox>().Lines.RemoveAll(line => line.DeliveryNumber == oldest);
    }

    public override void OnBeforeLogin(Player player)
    {
        foreach (var line in player.Get<PlayerInbox>().Lines) line.DeliveryNumber = 0;
    }

    static IEnumerable<InboxLine> LinesFrom(Player player, long senderId) =>
        player.Get<PlayerInbox>().Lines.Where(line => line.SenderId == senderId);

    static int NextDeliveryNumber(Player player) => 1 + (player.Get<PlayerInbox>().Lines.Max(line => (int?)line.DeliveryNumber) ?? 0);
}
