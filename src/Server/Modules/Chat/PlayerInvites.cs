using NetMsg.Chat;

namespace Kelvarin.Server;

/// <summary>A player's invitations, oldest first: received ones until answered, sent ones until their answer has been seen.</summary>
sealed partial class PlayerInvites
{
    const int MaxSent = 100;

    [Stored] public List<Invite> Invites = [];

    public bool CanSend => Invites.Count(invite => invite.IsInviter) < MaxSent;

    public bool HasNews => Invites.Exists(invite => !invite.IsInviter || invite.State != InviteState.UnRead);

    /// <summary>Whether the other has not answered this player's invitation yet.</summary>
    public bool AwaitsAnswer(long otherId, int roomId) => Invites.Exists(invite =>
        (invite.OtherId, invite.RoomId, invite.IsInviter, invite.State) == (otherId, roomId, true, InviteState.UnRead));
}

/// <summary>One side's copy of an invitation.</summary>
sealed partial class Invite
{
    [Stored] public int Id;
    [Stored] public long OtherId;
    [Stored] public bool IsInviter;
    [Stored] public int Time;
    [Stored] public InviteState State;

    /// <summary>0 for a friend request.</summary>
    [Stored] public int RoomId;

    public InviteInfo ToMessage() => new(Id, OtherId, IsInviter, Time, State, RoomId);
}

/// <summary>The counter for invitation ids.</summary>
sealed partial class InviteIds
{
    [Stored] public int Next = 1;
}
