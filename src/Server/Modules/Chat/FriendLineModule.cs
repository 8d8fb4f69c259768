using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>
/// Lines between friends. A line stays in the recipient's inbox until the client has stored it: the client acknowledges each push and
/// each page of offline lines, in the order of their arrival. The next login gets the rest again, and the client skips those it has.
/// </summary>
sealed class FriendLineModule : Module
{
    /// <summary>Far more than anybody writes to a friend who stays away.</summary>
    const int MaxWaitingPerFriend = 10_000;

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
        if (InboxOf(player).Senders.GetValueOrDefault(senderId)?.Count >= MaxWaitingPerFriend) return false;
        var waiting = Keep(player, senderId, line);
        if (!player.IsOnline) return true;
        int number = waiting.LastNumber;
        waiting.Deliveries.Add(new(number, number));
        waiting.FirstPushed = Math.Min(waiting.FirstPushed, number);
        player.Push(new NoticeChatInfoP(senderId, new(line.Text, line.Time)));
        return true;
    }

    /// <summary>Keeps a line for the player to fetch.</summary>
    public WaitingLines Keep(Player player, long senderId, DatedText line)
    {
        player.Get<PlayerChat>().LastLines[senderId] = line.Preview();
        return Add(player, senderId, line);
    }

    public GetFriendOfflineChatInfoP Fetch(Player player, GetFriendOfflineChatInfoQ request)
    {
        var lines = new List<FriendChatInfo>();
        if (InboxOf(player).Senders.GetValueOrDefault(request.FriendId) is not { } waiting) return new(lines);
        int first = waiting.NextToFetch, end = Math.Min(waiting.FirstPushed, waiting.LastNumber + 1);
        while (waiting.NextToFetch < end && lines.Count < ChatLimits.OfflinePage)
        {
            int number = waiting.NextToFetch++;
            // Some may have been pushed and acknowledged on an earlier connection.
            if (PageOf(player, request.FriendId, number).Lines.TryGetValue(number, out var line)) lines.Add(new(line.Text, line.Time));
        }
        if (lines.Count > 0) waiting.Deliveries.Add(new(first, waiting.NextToFetch - 1));
        return new(lines);
    }

    /// <summary>Drops the lines of the oldest delivery from this friend.</summary>
    public void Acknowledge(Player player, GetFriendOfflineChatAckQ request)
    {
        var senders = InboxOf(player).Senders;
        if (senders.GetValueOrDefault(request.FriendId) is not { Deliveries: [var oldest, ..] } waiting) return;
        waiting.Deliveries.RemoveAt(0);
        Drop(player, request.FriendId, waiting, oldest);
        if (waiting.Count == 0) senders.Remove(request.FriendId);
    }

    /// <summary>Drops all lines that wait for the player from somebody who is no longer a friend.</summary>
    public void Forget(Player player, long senderId)
    {
        if (InboxOf(player).Senders.Remove(senderId, out var waiting))
            Drop(player, senderId, waiting, new(waiting.FirstNumber, waiting.LastNumber));
    }

    /// <summary>A new connection fetches everything that an earlier one didn't acknowledge.</summary>
    public override void OnBeforeLogin(Player player)
    {
        foreach (var waiting in InboxOf(player).Senders.Values)
        {
            waiting.Deliveries.Clear();
            (waiting.NextToFetch, waiting.FirstPushed) = (waiting.FirstNumber, int.MaxValue);
        }
    }

    WaitingLines Add(Player player, long senderId, DatedText line)
    {
        var senders = InboxOf(player).Senders;
        if (!senders.TryGetValue(senderId, out var waiting)) senders[senderId] = waiting = new();
        waiting.Count++;
        int number = ++waiting.LastNumber;
        PageOf(player, senderId, number).Lines[number] = line;
        return waiting;
    }

    void Drop(Player player, long senderId, WaitingLines waiting, LineRange range)
    {
        for (int number = range.First; number <= range.Last; number++)
        {
            var page = PageOf(player, senderId, number);
            if (!page.Lines.Remove(number)) continue;
            waiting.Count--;
            if (page.Lines.Count > 0) continue;
            World.State.Delete<InboxPage>(InboxPage.KeyOf(player.Id, senderId, number));
            number = InboxPage.EndOf(number);
        }
        if (range.First == waiting.FirstNumber) waiting.FirstNumber = range.Last + 1;
    }

    InboxPage PageOf(Player player, long senderId, int number) =>
        World.State.Get<InboxPage>(InboxPage.KeyOf(player.Id, senderId, number));

    PlayerInbox InboxOf(Player player)
    {
        var inbox = player.Get<PlayerInbox>();
        var former = inbox.Lines;
        inbox.Lines = [];
        foreach (var line in former) Add(player, line.SenderId, new(line.Text, line.Time));
        return inbox;
    }
}
