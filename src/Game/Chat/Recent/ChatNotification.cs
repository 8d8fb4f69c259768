using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Game;

/// <summary>
/// The page with friend requests and room invitations, newest first. One that the player answers leaves the model at once, but its row
/// shows the outcome until the page closes.
/// </summary>
public sealed partial class ChatNotification : ChatFrame, INotifierEventListener
{
    [Stored] public SceneObject Parent;
    [Stored] ScrollView _scroll;
    [Stored] SceneObject _emptyHint;

    /// <summary>By invitation id: the rows that still follow the model.</summary>
    readonly Dictionary<int, NotificationItem> _rows = [];
    readonly HashSet<int> _answered = [];
    FreeUsedList<NotificationItem> _freeUsedList = null!;

    /// <summary>Current until the page closes.</summary>
    AwaitScope _visit;
    bool _isLoading;

    public NotifierEventType AttentionEvents => NotifierEventType.NewInvite;

    protected override string Title => StrCfg.System;

    Str Str => ChatCfg.Str;

    /// <summary>Shows a friend request from a story character. Its button has the focus name "GuideAgree".</summary>
    public void GuideAddNpcReq(int npcId)
    {
        var row = NewRow(Gate.ServerTime);
        row.Object.SiblingIndex = 0;
        row.DisplayPlayer(npcId, Str.ReqRecevie, [(Str.AgreeBnt, Agree)], showGuide: true);

        void Agree()
        {
            _ = Chat.AddNpcChatInfo(Manager.NpcCfg[npcId]!);
            row.ReSet(Str.Accept);
            Notifier.Dispatch(NotifierEventType.NewChatInfo);
        }
    }

    public void DispatchEvent(NotifierEvent e)
    {
        if (IsRunning && Player.Instance is not null) ShowInvites();
    }

    protected override void OnCreate()
    {
        _freeUsedList = this.CreatePool<NotificationItem>();
        _scroll.EndNear.Add(LoadMore);
    }

    protected override async void OnEnable()
    {
        base.OnEnable();
        (_visit, _isLoading) = (this.BeginRefresh(), true);
        _emptyHint.IsActive = false;
        await Chat.GetInviteInfoAsync(isRefresh: true).While(_visit);
        _isLoading = false;
        ShowInvites();
        _emptyHint.IsActive = _freeUsedList.Used.Count == 0;
        _scroll.VerticalNormalizedPosition = 1;
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _freeUsedList.Recycle();
        _rows.Clear();
        _answered.Clear();
        Player.Instance?.Chat.ClearReadInvite();
    }

    /// <summary>Who closes the game here has seen them too.</summary>
    protected override void OnQuit() => Hide();

    async void LoadMore()
    {
        if (_isLoading || Player.Instance is null) return;
        _isLoading = true;
        var page = await Chat.GetInviteInfoAsync(isRefresh: false).While(_visit);
        _isLoading = false;
        if (page is not null) ShowInvites();
    }

    void ShowInvites()
    {
        var invites = Chat.GetInviteInfos().Where(invite => !_answered.Contains(invite.InvitedId)).ToList();
        foreach (int id in _rows.Keys.Except(invites.Select(invite => invite.InvitedId)).ToList())
            if (_rows.Remove(id, out var gone)) _freeUsedList.Free(gone);

        int newestShown = _rows.Keys.Concat(_answered).DefaultIfEmpty(int.MaxValue).Max(), arrived = 0;
        foreach (var invite in invites.OrderByDescending(invite => invite.InvitedId))
        {
            if (!_rows.TryGetValue(invite.InvitedId, out var row))
            {
                row = _rows[invite.InvitedId] = NewRow(invite.Time);
                if (invite.InvitedId > newestShown) row.Object.SiblingIndex = arrived++;
            }
            if (invite.RoomId == 0) ShowFriendRequest(row, invite);
            else ShowRoomInvite(row, invite);
        }
    }

    NotificationItem NewRow(int time)
    {
        var row = _freeUsedList.Alloc(Parent);
        row.ShowTime(time);
        _emptyHint.IsActive = false;
        return row;
    }

    void ShowFriendRequest(NotificationItem row, InviteInfo invite)
    {
        string text = invite.State switch
        {
            InviteState.UnRead => invite.IsInviter ? Str.ReqSend : StrCfg.ReqRecevie,
            InviteState.Accept => Str.Accept,
            InviteState.Refuse => invite.IsInviter ? Str.BeRefused : Str.Refused,
            _ => "",
        };
        row.DisplayPlayer(invite.PlayerId, text, Choices(invite, yes => AnswerFriend(row, invite, yes)), false);
    }

    void ShowRoomInvite(NotificationItem row, InviteInfo invite)
    {
        string format = invite.State switch
        {
            InviteState.UnRead => invite.IsInviter ? StrCfg.SystemInviteJoinRoomFmt : StrCfg.SystemInvitedJoinRoomFmt,
            InviteState.Accept => Str.RoomBeAccepted,
            InviteState.Refuse => Str.RoomBeRefused,
            _ => "",
        };
        row.DisplayRoom(invite.RoomId, invite.PlayerId, Describe, Choices(invite, yes => AnswerRoom(row, invite, yes)));

        string Describe(int roomId, long playerId) =>
            string.Format(format, DynamicCaches.GetPlayerCache(playerId).Name, DynamicCaches.GetRoomCache(roomId).Name);
    }

    List<(string Label, Action Action)> Choices(InviteInfo invite, Action<bool> answer) =>
        invite is { IsInviter: false, State: InviteState.UnRead }
            ? [(Str.AgreeBnt, () => answer(true)), (Str.RefuseBnt, () => answer(false))]
            : [];

    void MarkAnswered(NotificationItem row, InviteInfo invite, string outcome)
    {
        _rows.Remove(invite.InvitedId);
        _answered.Add(invite.InvitedId);
        row.ReSet(outcome);
    }

    async void AnswerFriend(NotificationItem row, InviteInfo invite, bool isAgreed)
    {
        MarkAnswered(row, invite, isAgreed ? Str.Accept : Str.Refused);
        var result = await Chat.DealFriendInvite(invite.InvitedId, isAgreed).While(_visit);
        if (result == AddContactReqResult.Success) return;
        string reason = result switch
        {
            AddContactReqResult.Limit => Chat.OrUpgrade(StrCfg.AddLimit),
            AddContactReqResult.Already => StrCfg.AddAlready,
            AddContactReqResult.TargetInBlackList => StrCfg.AddTargetInBlackList,
            AddContactReqResult.InBlackList => StrCfg.AddInBlackList,
            AddContactReqResult.TargetFull => StrCfg.ACRRTargetFull,
            _ => StrCfg.ACRRInvalid,
        };
        row.ReSet(reason);
        ShowCaution(reason);
    }

    async void AnswerRoom(NotificationItem row, InviteInfo invite, bool isAccepted)
    {
        var visit = _visit;
        int rooms = await Chat.CountLivingRoomsAsync().While(visit);
        if (isAccepted && rooms >= Chat.Limits.GroupsNum)
        {
            // The invitation stays open, for when the player has left another room.
            ShowCaution(Chat.OrUpgrade(StrCfg.JRFull));
            ShowInvites();
            return;
        }
        MarkAnswered(row, invite, isAccepted ? Str.RoomAccepted : Str.RoomRefused);
        Chat.DealRoomInvite(invite.InvitedId, isAccepted);
        if (!isAccepted) return;
        await FindGroup.JoinRoomAsync(invite.RoomId).While(visit);
        if (!(await Chat.GetRoomsAsync().While(visit)).Contains(invite.RoomId)) row.ReSet(StrCfg.ACRRInvalid);
    }
}
