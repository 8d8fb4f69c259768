using NetMsg.Chat;
using NetMsg.Phone;

namespace Kelvarin.Game;

partial class Player
{
    public Phone Phone { get; } = new();
}

/// <summary>The player's contacts, who are the friends in every app, and calls. Both lists are loaded on first use.</summary>
public sealed class Phone() : ServerModule(ModuleEnum.Phone)
{
    /// <summary>States of a call in the log.</summary>
    public const int Connected = 1, NotConnected = 2;

    const int RecordPageNum = 15;

    List<long>? _contacts;
    List<CallRecordInfo>? _callRecords;
    CallerSetup _callerSetup;

    static Chat Chat => Player.Current.Chat;

    /// <summary>The live list of the contacts' ids.</summary>
    public async CoroutineTask<List<long>> GetContactInfosAsync()
    {
        if (_contacts is null) await Gate.SendAsync(new GetPhoneQ());
        return _contacts!;
    }

    public async CoroutineTask<CallerSetup> GetCallerSetupAsync()
    {
        if (_contacts is null) await Gate.SendAsync(new GetPhoneQ());
        return _callerSetup;
    }

    /// <summary>The call log, newest first.</summary>
    public async CoroutineTask<List<CallRecordInfo>> GetRecordInfosAsync()
    {
        if (_callRecords is null) await Gate.SendAsync(new GetPhoneRecordsQ(0, RecordPageNum, Gate.ServerTime));
        return _callRecords!;
    }

    public void SetCallerSetupReq(CallerSetup setup)
    {
        _callerSetup = setup;
        Gate.Send(new SetCallerSetupQ(setup));
    }

    /// <summary>Whether the server's message changes the contacts. By the time a screen gets it, their list has changed.</summary>
    public static bool ChangesContacts(IUnPackable message) =>
        message is NoticeBeDeleteP or NoticeRepAddP { Accept: true } or DeleteContactP or RepAddContactRepP;

    /// <summary>Sends a friend request. The contact is added when the other side accepts.</summary>
    public async CoroutineTask<AddContactP> RequestAddContactAsync(long playerId)
    {
        var reply = await Gate.SendAsync(new AddContactQ(playerId));
        if (reply.Result == AddContactR.Success)
            Chat.AddNewInvite(new(reply.InvitedId, playerId, true, Gate.ServerTime, InviteState.UnRead, 0));
        return reply;
    }

    public async CoroutineTask<DeleteContactP> DeleteContactAsync(long playerId)
    {
        var reply = await Gate.SendAsync(new DeleteContactQ(ContactType.Contacts, playerId));
        if (reply.Result == DeleteContactR.Success) DoDeleteContact(playerId);
        return reply;
    }

    /// <summary>Answers a friend request, which is used up whatever the result.</summary>
    public async CoroutineTask<RepAddContactRepP> RepAddContactRepAsync(InviteInfo invite, bool accept)
    {
        var reply = await Gate.SendAsync(new RepAddContactRepQ(invite.InvitedId, invite.PlayerId, accept));
        if (accept && reply.Result == AddContactReqResult.Success) DoAddContact(invite.PlayerId);
        Chat.DeleteInvite(invite.InvitedId);
        return reply;
    }

    /// <summary>Also drops what that player has asked meanwhile: the server has settled it.</summary>
    public void DoAddContact(long playerId)
    {
        if (_contacts?.Contains(playerId) == false) _contacts.Add(playerId);
        Chat.DeleteFriendRequests(playerId);
    }

    /// <summary>Also deletes the conversation with that friend.</summary>
    public void DoDeleteContact(long playerId)
    {
        _contacts?.Remove(playerId);
        Chat.DeleteFriendChatRecord(playerId);
    }

    public async CoroutineTask<CallPlayerP> CallPlayerAsync(long playerId)
    {
        var reply = await Gate.SendAsync(new CallPlayerQ(playerId));
        DynamicCaches.UpdatePlayerOnline(playerId, reply.Result != CallPlayerR.Offline);
        return reply;
    }

    public void ReplyCallReq(int callId, bool accept) => Gate.Send(new ReplyCallQ(callId, accept));

    public void ReplyNpcCallReq(int npcId, bool accept)
    {
        Chat.SetRinging(npcId, false);
        Gate.Send(new ReplyNpcCallQ(npcId, accept));
    }

    public void HangUpPhoneReq() => Gate.Send(new HangUpQ());

    /// <summary>The player has started to record a voice message.</summary>
    public void BeginSpeakReq() => Gate.Send(new BeginSpeakQ());

    /// <summary>Sends a piece of a voice message; see <see cref="VoiceMessage"/>.</summary>
    public void VoiceInfoReq(NetMsgBuffer piece) => Gate.Send(new VoiceInfoQ(piece));

    public void AskQuestionReq(int questionId) => Gate.Send(new AskQuestionQ(questionId));

    /// <param name="choose">The index of the answer.</param>
    public void AnswerQuestionReq(int choose) => Gate.Send(new AnswerQuestionQ(choose));

    /// <summary>
    /// Logs a call attempt as <see cref="Connected"/> or <see cref="NotConnected"/>. A log that isn't loaded yet will get the line from the
    /// server.
    /// </summary>
    public void AddCallRecord(int callId, bool isCall, int state, long playerId) =>
        _callRecords?.Insert(0, new(callId, isCall, playerId, Gate.ServerTime, state));

    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetPhoneP phone:
                (_contacts, _callerSetup) = (phone.Friends, phone.CallerSetup);
                // Asks for their names and heads before a list shows them.
                foreach (long id in phone.Friends) DynamicCaches.GetPlayerCache(id);
                break;
            case GetPhoneRecordsP log:
                _callRecords = log.Records;
                break;
            case NoticeBeDeleteP push:
                DoDeleteContact(push.PlayerId);
                break;
            case NoticeRepAddP push:
                Chat.OnNoticeInviteStateChange(push.InvitedId, push.TargetId, push.Accept, 0);
                if (push.Accept) DoAddContact(push.TargetId);
                break;
            // A guide covers the screen, so nobody could pick up.
            case NoticeCallP push when Player.Current.LastIdle && GuideManager.IsGuiding:
                AddCallRecord(push.CallId, false, NotConnected, push.CallerId);
                ReplyCallReq(push.CallId, false);
                break;
            case NoticeCallP push when Player.Current.LastIdle:
                PhoneCallInPanel.CallIn(push);
                break;
        }
    }
}
