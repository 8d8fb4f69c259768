namespace NetMsg.Chat;

/// <summary>Answered by the push <see cref="NewSystemNoticeP"/>.</summary>
[Request(57)] public partial class CheckSystemNoticeQ;
[Request<GetRoomChatInfoP>(58)] public partial class GetRoomChatInfoQ(int RoomId, int StartId, int Number);
[Request<SearchRoomP>(59)] public partial class SearchRoomQ(int Type, int Number, int Page);
[Request<JoinRoomP>(60)] public partial class JoinRoomQ(int RoomId);
[Request<ChangeRoomStrOptionP>(61)] public partial class ChangeRoomStrOptionQ(int RoomId, RoomStrOption Option, string Value);
[Request<ChangeRoomNumOptionP>(62)] public partial class ChangeRoomNumOptionQ(int RoomId, RoomNumOption Option, int Value);
[Request<BuyTimeP>(63)] public partial class BuyTimeQ(int RoomId);
[Request<GetActivityRewardP>(64)] public partial class GetActivityRewardQ(int RoomId, int Level);
[Request(65)] public partial class ExitRoomQ(int RoomId);
[Request(66)] public partial class RepDeleteRoomQ(int RoomId);
/// <summary>Answered by a push: <see cref="GetRoomInfoP"/>, or <see cref="NoticeDeleteRoomP"/> for a room that is gone.</summary>
[Request(67)] public partial class GetRoomInfoQ(int RoomId);
/// <summary><c>Tags</c> holds the <see cref="RoomDynamicTag"/> bits that are wanted; the reply repeats them.</summary>
[Request(68)] public partial class GetRoomDynamicQ(BitVector32 Tags, List<int> RoomIds);
/// <summary>Every member gets the line as <see cref="NoticeRoomMsgP"/>, the sender too.</summary>
[Request(69)] public partial class SendRoomMsgQ(int RoomId, string Content);
[Request<GetFriendOfflineChatInfoP>(70)] public partial class GetFriendOfflineChatInfoQ(long FriendId);
/// <summary>The oldest unacknowledged push or page of this friend's lines is stored, and may be forgotten.</summary>
[Request(71)] public partial class GetFriendOfflineChatAckQ(long FriendId);
[Request<SendChatInfoP>(72)] public partial class SendChatInfoQ(long PlayerId, string Info);
/// <summary>The dialogue that a character is in now.</summary>
[Request(73)] public partial class SyncChatNpcTreeQ(int NpcId, string Tree);
[Request(74)] public partial class SyncChatNpcNumQ(int NpcId, SyncChatNpcNumType Type, int Value);
[Request<GetFriendCircleP>(75)] public partial class GetFriendCircleQ(int Time, int Offset, int Number);
[Request(76)] public partial class SendFriendCircleQ(string Content);
[Request<GetBarrageP>(77)] public partial class GetBarrageQ;
[Request(78)] public partial class LaunchBarrageQ(BarrageInfo Info);
[Request<HitRewardP>(79)] public partial class HitRewardQ;
[Request(80)] public partial class HitNoneQ;
[Request<GetChatInfoP>(81)] public partial class GetChatInfoQ;
[Request<InviteInRoomP>(82)] public partial class InviteInRoomQ(long PlayerId, int RoomId);
[Request<GetInviteInfoP>(83)] public partial class GetInviteInfoQ(int Offset, int Number, int Time);
[Request(84)] public partial class InviterInfoAckQ(List<int> InvitedId);
[Request(85)] public partial class RepRoomInviteQ(int InvitedId, int RoomId, long TargetId, bool Accept);
/// <summary>Answered by <see cref="HasUnReadInviteP"/> only when an invitation waits.</summary>
[Request(86)] public partial class HasUnReadInviteQ;
[Request<GetNpcChatInfoP>(87)] public partial class GetNpcChatInfoQ;
[Request(88)] public partial class SendGiftToNpcQ(int GiftId);
[Request(89)] public partial class NpcSendGiftQ(int GiftId);
[Request(90)] public partial class AddNpcQ(int NpcId);
[Request<GetRecentContactInfoP>(91)] public partial class GetRecentContactInfoQ;

/// <summary>The character's oldest waiting step begins. Both sides remove it from the queue and move the talk there.</summary>
[Request(228)] public partial class BeginStoryStepQ(int NpcId);
/// <summary>A character's call has come to its end, and the talk returns to what one hears at that number on other days.</summary>
/// <param name="CheckId">The row of the table of story steps that follows; 0 for none.</param>
[Request(229)] public partial class EndNpcCallQ(int NpcId, int CheckId);

[Reply(35)] public partial class NewSystemNoticeP(SystemNoticeInfo Notice);
[Reply(36)] public partial class GetRoomChatInfoP(List<RoomChatInfo> Infos);
[Reply(37)] public partial class SearchRoomP(List<RoomSearchInfo> Rooms);
[Reply(38)] public partial class JoinRoomP(JoinRoomResult Result);
[Reply(39)] public partial class NoticeJoinRoomP(int RoomId, long PlayerId);
[Reply(40)] public partial class NoticeChgRoomStrOpP(int RoomId, RoomStrOption Option, string Value);
[Reply(41)] public partial class ChangeRoomStrOptionP(ChgStrOptionResult Result);
[Reply(42)] public partial class ChangeRoomNumOptionP(ChgRoomNumOptionR Result);
[Reply(43)] public partial class NoticeChgRoomNumOpP(int RoomId, RoomNumOption Option, int Value);
[Reply(44)] public partial class BuyTimeP(BuyTimeResult Result);
[Reply(45)] public partial class GetActivityRewardP(GetActivityRewardR Result);
[Reply(46)] public partial class NoticeExitRoomSuccP(int RoomId);
[Reply(47)] public partial class NoticeExitP(int RoomId, long PlayerId);
[Reply(48)] public partial class NoticeDeleteRoomP(int RoomId, List<long> Recommends);
[Reply(49)] public partial class GetRoomInfoP(RoomInfo? Info);
[Reply(50)] public partial class GetRoomDynamicP(BitVector32 Tags, List<RoomDynamic> Dynamics);
[Reply(51)] public partial class NoticeRoomMsgP(int RoomId, RoomChatInfo Info);
[Reply(52)] public partial class GetFriendOfflineChatInfoP(List<FriendChatInfo> Infos);
[Reply(53)] public partial class SendChatInfoP(SendChatInfoResult Result);
[Reply(54)] public partial class NoticeChatInfoP(long FriendId, FriendChatInfo Info);
[Reply(55)] public partial class GetFriendCircleP(List<FriendCircleInfo> Infos);
[Reply(56)] public partial class NoticeNewTrendP;
[Reply(57)] public partial class GetBarrageP(List<BarrageInfo> Barrages);
[Reply(58)] public partial class HitRewardP(int Diamond);
[Reply(59)] public partial class GetChatInfoP(List<int> Rooms, int BarrageCount, int CircleTimes);
[Reply(60)] public partial class InviteInRoomP(int InvitedId);
[Reply(61)] public partial class NoticeInviteP(InviteInfo Info);
[Reply(62)] public partial class GetInviteInfoP(List<InviteInfo> InviteInfos);
[Reply(63)] public partial class NoticeRepRoomInviteP(int InvitedId, int RoomId, long TargetId, bool Accept);
[Reply(64)] public partial class HasUnReadInviteP;
[Reply(65)] public partial class GetNpcChatInfoP(List<ChatNpcInfo> Infos);
[Reply(66)] public partial class GetRecentContactInfoP(List<RecentContactInfo> Infos);
[Reply(67)] public partial class OnDayRefreshP(int RoomId);
/// <summary>Talks that now wait for the player too, oldest first. After a login these are all.</summary>
[Reply(166)] public partial class StoryStepsP(List<StoryStep> Steps);

[Record] public partial class SystemNoticeInfo(string Notice, int StartTime, int EndTime);
/// <summary>One line of a room; <c>Number</c> rises by one with each.</summary>
[Record] public partial class RoomChatInfo(int Number, long PlayerId, string Content, int Time);
[Record]
public partial class RoomSearchInfo(
    int RoomId, int Head, int Type, int TimeStamp, string Name, BitVector32 Tags, string Describe, int Has, int Limit);
[Record]
public partial class RoomInfo(
    int RoomId, int Head, int Type, int MessageId, long Owner, string Name, BitVector32 Tags, string Describe, int MemberNum,
    int MemberLimit, int TotalActivity, int OwnerActivity, int LifeTime, int JoinTime, BitVector32 RewardRecord);
/// <summary>One value for each bit of the tags, the lowest bit first: numbers in <c>Numerics</c>, the name in <c>Strings</c>.</summary>
[Record] public partial class RoomDynamic(int RoomId, List<int> Numerics, List<string> Strings);
[Record] public partial class FriendChatInfo(string Info, int Time);
[Record] public partial class ChatNpcInfo(int NpcId, string Tree, int NodeId, int OfflineTime, List<int> Choices);
/// <summary>A talk that waits since <c>Time</c>. <c>Rings</c> says whether the character still has to call because of it.</summary>
[Record] public partial class StoryStep(int NpcId, string Tree, int NodeId, bool Rings, int Time);
[Record] public partial class FriendCircleInfo(long PlayerId, string Content, int Time);
[Record] public partial class BarrageInfo(int ShapeId, string Barrage);
[Record] public partial class InviteInfo(int InvitedId, long PlayerId, bool IsInviter, int Time, InviteState State, int RoomId);
[Record] public partial class RecentContactInfo(RecentContactType Type, long Id, int Time, string Message);

public enum JoinRoomResult { Success, Again, Full, Invalid }
public enum RoomStrOption { Name, Describe }
public enum ChgStrOptionResult { Success, InvalidValue, NoPower }
public enum RoomNumOption { Head, Type, Time, Tags }
public enum ChgRoomNumOptionR { Success, NoPower }
public enum BuyTimeResult { Success, NoPower, MoneyLess, NotInByTime }
public enum GetActivityRewardR { Success, NotMember, Again, NoReward }
[Flags] public enum RoomDynamicTag { Head = 1, LifeTime = 2, Name = 4 }
public enum SendChatInfoResult { Success, NotFriend, TargetInBlack, InBlack }
public enum SyncChatNpcNumType { NodeId, OfflineTime, Choice }
public enum InviteState { UnRead, Accept, Refuse }
public enum RecentContactType { Room, Player, Npc }
