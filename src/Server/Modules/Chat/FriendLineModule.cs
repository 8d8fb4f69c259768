using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>
/// Lines between friends. A push may die with its connection, so a line stays in the inbox until the client has acknowledged it or has been
/// heard from a while after the push. The next login gets the others again, and the client skips those it already has.
/// </summary>
sealed class FriendLineModule : Module
{
    const int MaxWaitingPerFriend = 500;

    /// <summary>So many lines of the greatest length fit into one frame.</summary>
    const int MaxPerReply = 100;

    static readonly TimeSpan DeliveryTime = TimeSpan.FromSeconds(3);

    /// <summary>The players whose inboxes may hold pushed lines.</summary>
    readonly HashSet<long> _unconfirmed = [];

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
    public bool Deliver(Player player, long senderId, DatedText line)
    {
        if (Keep(player, senderId, line) is not { } kept) return false;
        if (player.IsOnline) Push(player, kept);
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
        var lines = LinesFrom(player, request.FriendId).Where(line => line.Delivery != Delivery.Pushed).Take(MaxPerReply).ToList();
        foreach (var line in lines) line.Delivery = Delivery.Fetched;
        return new(lines.ConvertAll(line => new FriendChatInfo(line.Text, line.Time)));
    }

    public void Acknowledge(Player player, GetFriendOfflineChatAckQ request)
    {
        var inbox = player.Get<PlayerInbox>().Lines;
        if (inbox.RemoveAll(line => line.SenderId == request.FriendId && line.Delivery == Delivery.Fetched) == 0) return;
        // The client fetches once per login, so what didn't fit into the reply follows as pushes.
        foreach (var line in LinesFrom(player, request.FriendId).Where(line => line.Delivery == Delivery.Waiting)) Push(player, line);
    }

    public override void OnBeforeLogin(Player player)
    {
        foreach (var line in player.Get<PlayerInbox>().Lines) line.Delivery = Delivery.Waiting;
    }

    public override void OnLogout(Player player) => _unconfirmed.Remove(player.Id);

    public override void OnTick(Player player)
    {
        if (!_unconfirmed.Contains(player.Id)) return;
        long heardAt = player.Connection!.LastReceivedAt;
        var inbox = player.Get<PlayerInbox>().Lines;
        inbox.RemoveAll(line => line.Delivery == Delivery.Pushed && World.Clock.GetElapsedTime(line.PushedAt, heardAt) > DeliveryTime);
        if (!inbox.Exists(line => line.Delivery == Delivery.Pushed)) _unconfirmed.Remove(player.Id);
    }

    static IEnumerable<InboxLine> LinesFrom(Player player, long senderId) =>
        player.Get<PlayerInbox>().Lines.Where(line => line.SenderId == senderId);

    void Push(Player player, InboxLine line)
    {
        (line.Delivery, line.PushedAt) = (Delivery.Pushed, World.Clock.GetTimestamp());
        _unconfirmed.Add(player.Id);
        player.Push(new NoticeChatInfoP(line.SenderId, new(line.Text, line.Time)));
    }
}
