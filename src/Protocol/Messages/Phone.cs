namespace NetMsg.Phone;

[Request<GetPhoneP>(43)] public partial class GetPhoneQ;
/// <summary>A page of the call log up to a time.</summary>
[Request<GetPhoneRecordsP>(44)] public partial class GetPhoneRecordsQ(int Offset, int Number, int Time);
[Request(45)] public partial class SetCallerSetupQ(CallerSetup CallerSetup);
[Request<DeleteContactP>(46)] public partial class DeleteContactQ(ContactType ContactType, long PlayerId);
[Request<AddBlackListP>(47)] public partial class AddBlackListQ(long PlayerId);
[Request<AddContactP>(48)] public partial class AddContactQ(long PlayerId);
/// <summary>Answers another player's contact request.</summary>
[Request<RepAddContactRepP>(49)] public partial class RepAddContactRepQ(int InvitedId, long PlayerId, bool Accept);
[Request<CallPlayerP>(50)] public partial class CallPlayerQ(long PlayerId);
[Request(51)] public partial class ReplyCallQ(int CallId, bool Accept);
[Request(52)] public partial class AskQuestionQ(int QuestionId);
[Request(53)] public partial class AnswerQuestionQ(int Choose);
[Request(54)] public partial class BeginSpeakQ;
/// <summary>Reaches the other side as <see cref="NoticeVoiceInfoP"/>, as the rest of a call does under like names.</summary>
[Request(55)] public partial class VoiceInfoQ(NetMsgBuffer Info);
[Request(56)] public partial class HangUpQ;
/// <summary>A story character has rung.</summary>
[Request(230)] public partial class ReplyNpcCallQ(int NpcId, bool Accept);

[Reply(19)] public partial class GetPhoneP(List<long> Friends, CallerSetup CallerSetup);
[Reply(20)] public partial class GetPhoneRecordsP(List<CallRecordInfo> Records);
[Reply(21)] public partial class DeleteContactP(DeleteContactR Result);
/// <summary>That player has removed this one from the contacts.</summary>
[Reply(22)] public partial class NoticeBeDeleteP(long PlayerId);
[Reply(23)] public partial class AddBlackListP(AddBlackListResult Result);
[Reply(24)] public partial class AddContactP(AddContactR Result, int InvitedId);
[Reply(25)] public partial class RepAddContactRepP(AddContactReqResult Result);
/// <summary>The answer to a contact request of the player's own.</summary>
[Reply(26)] public partial class NoticeRepAddP(int InvitedId, long TargetId, bool Accept);
[Reply(27)] public partial class CallPlayerP(int CallId, CallPlayerR Result);
[Reply(28)] public partial class NoticeCallP(int CallId, long CallerId);
[Reply(29)] public partial class NoticeReplyCallP(int CallId, bool Accept);
[Reply(30)] public partial class NoticeAskQuestionP(int QuestionId);
[Reply(31)] public partial class NoticeAnswerP(int Choose);
[Reply(32)] public partial class NoticeSpeakP;
[Reply(33)] public partial class NoticeVoiceInfoP(byte[] Info);
[Reply(34)] public partial class NoticeHangUpP;

/// <summary><c>State</c> is 1 for a call that was connected and 2 for one that was not.</summary>
[Record] public partial class CallRecordInfo(int CallId, bool IsCaller, long TargetId, int TimeStamp, int State);

public enum CallerSetup { AllowAll, OnlyContacts }
public enum ContactType { Blacklist, Contacts }
public enum DeleteContactR { Success, NotExists }
public enum AddBlackListResult { Success, Again, IsFriended }
public enum AddContactR { Success, Limit, Already, TargetInBlackList, InBlackList, Again, NotExists }
public enum AddContactReqResult { Success, Limit, Already, TargetInBlackList, InBlackList, TargetFull, Invalid }
public enum CallPlayerR { Success, Offline, Busy, TargetInBlackList, InBlackList, TargetForbidden }
