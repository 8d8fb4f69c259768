using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Server;

/// <summary>Friend requests and room invitations, between players and with bots.</summary>
sealed class InviteModule : Module
{
    const int MaxPerReply = 50;

    RoomModule Rooms => World.Module<RoomModule>();

    /// <summary>The client doesn't ask at the start, and shows its way to the invitations only while it knows of one.</summary>
    public override void OnLogin(Player player) => PushIfUnread(player, new());

    public void PushIfUnread(Player player, HasUnReadInviteQ _)
    {
        if (Current(player).HasNews) player.Push(new HasUnReadInviteP());
    }

    /// <summary>The request's time is ignored: the client's clock may lag behind an invitation that it has just been told of.</summary>
    public GetInviteInfoP GetPage(Player player, GetInviteInfoQ request) => new([.. Enumerable.Reverse(Current(player).Invites)
        .Skip(request.Offset)
        .Take(Math.Min(request.Number, MaxPerReply))
        .Select(invite => invite.ToMessage())]);

    public void Acknowledge(Player player, InviterInfoAckQ request) => player.Get<PlayerInvites>().Invites.RemoveAll(invite =>
        invite.IsInviter && invite.State != InviteState.UnRead && request.InvitedId.Contains(invite.Id));

    public InviteInRoomP InviteToRoom(Player player, InviteInRoomQ request)
    {
        var invites = player.Get<PlayerInvites>();
        bool mayInvite = player.Get<PlayerPhone>().Friends.Contains(request.PlayerId)
            && invites.CanSend
            && !invites.AwaitsAnswer(request.PlayerId, request.RoomId)
            && Rooms.FindJoined(player, request.RoomId) is { IsFull: false } room
            && !room.Members.Contains(request.PlayerId);
        return new(mayInvite ? Send(player.Id, request.PlayerId, request.RoomId) : 0);
    }

    /// <summary>Only tells the inviter: joining is a request of its own.</summary>
    public void AnswerRoomInvite(Player player, RepRoomInviteQ request)
    {
        if (request.RoomId != 0 && TakeReceived(player, request.InvitedId, request.TargetId, request.RoomId))
            TellInviter(request.TargetId, request.InvitedId, request.Accept);
    }

    /// <summary>Records an invitation on both sides, notifies its target and returns its id.</summary>
    public int Send(long inviterId, long targetId, int roomId)
    {
        var received = Record(inviterId, targetId, roomId);
        World.FindOnline(targetId)?.Push(new NoticeInviteP(received.ToMessage()));
        if (Bots.Find(targetId) is { } bot) World.Module<ChatBotModule>().OnInvited(World.FindPlayer(inviterId)!, bot, received.Id);
        return received.Id;
    }

    /// <summary>Records an invitation on both sides without telling anyone; returns the target's copy.</summary>
    public Invite Record(long inviterId, long targetId, int roomId)
    {
        int id = World.State.Get<InviteIds>(0).Next++;
        var sent = new Invite { Id = id, OtherId = targetId, IsInviter = true, Time = World.Now, RoomId = roomId };
        var received = new Invite { Id = id, OtherId = inviterId, Time = World.Now, RoomId = roomId };
        World.FindPlayer(inviterId)?.Get<PlayerInvites>().Invites.Add(sent);
        World.FindPlayer(targetId)?.Get<PlayerInvites>().Invites.Add(received);
        return received;
    }

    /// <summary>Removes an invitation that the player has received; false if there is no such one.</summary>
    public bool TakeReceived(Player player, int id, long inviterId, int roomId) => player.Get<PlayerInvites>().Invites
        .RemoveAll(invite => (invite.Id, invite.OtherId, invite.RoomId, invite.IsInviter) == (id, inviterId, roomId, false)) > 0;

    /// <summary>Marks the inviter's copy as answered, and pushes the answer. Does nothing if there has been one.</summary>
    public void TellInviter(long inviterId, int id, bool isAccepted)
    {
        if (World.FindPlayer(inviterId) is not { } inviter) return;
        if (inviter.Get<PlayerInvites>().Invites.Find(invite => invite.Id == id) is not { State: InviteState.UnRead } sent) return;
        sent.State = isAccepted ? InviteState.Accept : InviteState.Refuse;
        inviter.Push(sent.RoomId == 0
            ? new NoticeRepAddP(id, sent.OtherId, isAccepted)
            : new NoticeRepRoomInviteP(id, sent.RoomId, sent.OtherId, isAccepted));
    }

    /// <summary>Joining a room accepts all invitations to it.</summary>
    public void OnJoined(Player player, int roomId)
    {
        var invites = player.Get<PlayerInvites>().Invites;
        foreach (var received in invites.FindAll(invite => !invite.IsInviter && invite.RoomId == roomId))
        {
            invites.Remove(received);
            TellInviter(received.OtherId, received.Id, isAccepted: true);
        }
    }

    /// <summary>The player has a new friend, which accepts all requests between the two. Called for both sides.</summary>
    public void OnBefriended(Player player, long friendId)
    {
        var invites = player.Get<PlayerInvites>().Invites;
        invites.RemoveAll(invite => !invite.IsInviter && (invite.RoomId, invite.OtherId) == (0, friendId));
        foreach (var sent in invites.FindAll(invite => (invite.RoomId, invite.OtherId) == (0, friendId)))
            TellInviter(player.Id, sent.Id, isAccepted: true);
    }

    /// <summary>The player's invitations, after dropping those to rooms that have expired.</summary>
    PlayerInvites Current(Player player)
    {
        var invites = player.Get<PlayerInvites>();
        invites.Invites.RemoveAll(invite => invite.RoomId != 0 && Rooms.Find(invite.RoomId) is null);
        return invites;
    }
}
