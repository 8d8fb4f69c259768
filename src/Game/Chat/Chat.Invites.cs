using NetMsg.App;
using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Game;

// Friend requests (room id 0) and room invitations, both sent and received.
partial class Chat
{
    const int _invitePageNum = 20;

    readonly List<InviteInfo> _inviteInfos = [];
    bool _stillHasInviteData = true;

    /// <summary>Whether the notifications page has news; shown as a red dot.</summary>
    public bool HasInvite
    {
        get;
        set
        {
            field = value;
            if (value) Notifier.Dispatch(NotifierEventType.NewInvite);
            Notifier.SetNotice(value, AppType.Chat, ChatNotice.Invite);
        }
    }

    public IReadOnlyList<InviteInfo> GetInviteInfos() => _inviteInfos;

    /// <summary>Loads the first page afresh, or the next one. Returns that page; null if there is none left.</summary>
    public async CoroutineTask<List<InviteInfo>?> GetInviteInfoAsync(bool isRefresh)
    {
        if (isRefresh)
        {
            _inviteInfos.Clear();
            _stillHasInviteData = true;
        }
        if (!_stillHasInviteData) return null;
        var reply = await Gate.SendAsync(new GetInviteInfoQ(_inviteInfos.Count, _invitePageNum, Gate.ServerTime));
        return reply.InviteInfos;
    }

    /// <summary>Returns the invitation's id; 0 if the server refused it.</summary>
    public async CoroutineTask<int> InviteInRoomReqAsync(long playerId, int roomId)
    {
        var reply = await Gate.SendAsync(new InviteInRoomQ(playerId, roomId), block: false);
        if (reply.InvitedId != 0) AddNewInvite(new(reply.InvitedId, playerId, true, Gate.ServerTime, InviteState.UnRead, roomId));
        return reply.InvitedId;
    }

    /// <summary>Answers a room invitation. Joining is a separate step: <see cref="JoinRoomAsync"/>.</summary>
    public void DealRoomInvite(int inviteId, bool isAccept)
    {
        if (FindInvite(inviteId) is not { } invite) return;
        Gate.Send(new RepRoomInviteQ(inviteId, invite.RoomId, invite.PlayerId, isAccept));
        DeleteInvite(inviteId);
    }

    public async CoroutineTask<AddContactReqResult> DealFriendInvite(int inviteId, bool isAgree)
    {
        if (FindInvite(inviteId) is not { } invite) return AddContactReqResult.Invalid;
        invite.State = isAgree ? InviteState.Accept : InviteState.Refuse;
        var reply = await Player.Current.Phone.RepAddContactRepAsync(invite, isAgree);
        return reply.Result;
    }

    /// <summary>The other party has answered an invitation of the player's.</summary>
    public void OnNoticeInviteStateChange(int inviteId, long targetId, bool isAgree, int roomId)
    {
        var state = isAgree ? InviteState.Accept : InviteState.Refuse;
        if (FindInvite(inviteId) is { } invite) invite.State = state;
        else _inviteInfos.Add(new(inviteId, targetId, true, Gate.ServerTime, state, roomId));
        EvaluateInvites();
    }

    public void AddNewInvite(InviteInfo info)
    {
        AddInvite(info);
        HasInvite = true;
    }

    public void DeleteInvite(int id) => RemoveInvites(invite => invite.InvitedId == id);

    /// <summary>Drops the friend requests from this player.</summary>
    public void DeleteFriendRequests(long playerId) =>
        RemoveInvites(invite => (invite.PlayerId, invite.RoomId, invite.IsInviter) == (playerId, 0, false));

    /// <summary>Forgets the answers that the player has now seen.</summary>
    public void ClearReadInvite()
    {
        Gate.Send(new InviterInfoAckQ([.. _inviteInfos.Where(IsAnswered).Select(invite => invite.InvitedId)]));
        RemoveInvites(IsAnswered);
    }

    static bool IsAnswered(InviteInfo invite) => invite.IsInviter && invite.State != InviteState.UnRead;

    void DispatchInviteMessage(IUnPackable msg)
    {
        switch (msg)
        {
            case NoticeInviteP push:
                AddInvite(push.Info);
                EvaluateInvites();
                break;
            case GetInviteInfoP page:
                page.InviteInfos.ForEach(AddInvite);
                _stillHasInviteData = page.InviteInfos.Count == _invitePageNum;
                EvaluateInvites();
                break;
            case NoticeRepRoomInviteP push:
                OnNoticeInviteStateChange(push.InvitedId, push.TargetId, push.Accept, push.RoomId);
                break;
            case HasUnReadInviteP:
                HasInvite = true;
                break;
        }
    }

    InviteInfo? FindInvite(int id) => _inviteInfos.Find(invite => invite.InvitedId == id);

    /// <summary>An invitation may arrive twice: as a push and in a page.</summary>
    void AddInvite(InviteInfo info)
    {
        if (FindInvite(info.InvitedId) is null) _inviteInfos.Add(info);
    }

    void RemoveInvites(Predicate<InviteInfo> match)
    {
        if (_inviteInfos.RemoveAll(match) > 0) EvaluateInvites();
    }

    void EvaluateInvites()
    {
        HasInvite = _inviteInfos.Exists(invite => !invite.IsInviter || IsAnswered(invite));
        if (!HasInvite && _stillHasInviteData) Gate.Send(new HasUnReadInviteQ());
    }
}
