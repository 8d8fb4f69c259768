/*
 * Declares the messages for the card collection, its shop, skin draws, friend invitations and
 * matchmaking, both casual and ranked. A request written as Request<T> names the reply type that
 * answers it, while a plain Request declares none. Replies that no request names, such as
 * NoticeNewMailableCardP and TenPickSkinP, have to be handled without a matching call. Requests
 * and replies are numbered separately: 93 is GetTutorialProgressQ as a request but
 * GetRankedGameRanksP as a reply. NetMsg.CrazyShopping reuses several of these type names with
 * other numbers, so code that imports both namespaces must qualify them.
 */
namespace NetMsg.Card;

[Request<GetTutorialProgressP>(93)] public partial class GetTutorialProgressQ;
[Request<GetCardsInfoP>(94)] public partial class GetCardsInfoQ;
[Request<GetSkinInfoP>(95)] public partial class GetSkinInfoQ;
/// <summary>A deck by its index; decks hold card ids.</summary>
[Request<GetBrandGroupP>(96)] public partial class GetBrandGroupQ(int Index);
[Request<SetBrandGroupP>(97)] public partial class SetBrandGroupQ(int Index, List<int> CardIds);
[Request<UpgradeCardProgressP>(98)] public partial class UpgradeCardProgressQ(int Pick);
/// <summary>Looks for an opponent for the deck of that index.</summary>
[Request<SignMatchP>(99)] public partial class SignMatchQ(int Index, bool UseStamina);
[Request(100)] public partial class BattleEndQ(BattleResult Result);
/// <summary><c>ByAi</c> when the player goes on against the computer.</summary>
[Request<CancelMatchSignP>(101)] public partial class CancelMatchSignQ(bool ByAi);
[Request<GetStoreInfoP>(102)] public partial class GetStoreInfoQ;
[Request<BuyCommodityP>(103)] public partial class BuyCommodityQ(int CfgId);
[Request<RefreshStoreP>(104)] public partial class RefreshStoreQ;
[Request<GetMailableCardsP>(105)] public partial class GetMailableCardsQ;
/// <summary>Clears the mark of a new skin.</summary>
[Request(106)] public partial class ClickNewQ;
/// <summary>Puts a skin on a card.</summary>
[Request(107)] public partial class SwapSkinQ(int CardId, int SkinId);
/// <summary>Selects the pool that skins are drawn from, counted from 1.</summary>
[Request(108)] public partial class ChangeSystemLevelQ(int SystemLevel);
[Request<PickSkinP>(109)] public partial class PickSkinQ;
[Request<InviteFriendP>(111)] public partial class InviteFriendQ(long FriendId);
[Request(112)] public partial class ReplyInviteQ(bool Accept);
[Request(113)] public partial class CancelInviteQ;
[Request<DiamondPickSkinP>(114)] public partial class DiamondPickSkinQ;
/// <summary>Gives a post card up for diamonds.</summary>
[Request(115)] public partial class ResolveMailableCardQ(long CardId);
[Request<SignRankedP>(116)] public partial class SignRankedQ(int Index);
[Request(117)] public partial class CancelRankedQ;
[Request<GetRankedGameInfoP>(118)] public partial class GetRankedGameInfoQ;
[Request<GetRankedGameRanksP>(119)] public partial class GetRankedGameRanksQ(int Offset, int Number);
[Request<GetWinProbabilityP>(120)] public partial class GetWinProbabilityQ;
[Request<GetRankedGroupP>(121)] public partial class GetRankedGroupQ(int Index);
[Request<SetRankedGroupP>(122)] public partial class SetRankedGroupQ(int Index, List<int> CardIds);

[Reply(69)] public partial class GetTutorialProgressP(TutorialProgress Progress);
/// <summary><c>Gold</c> is the duel coins, <c>GroupNum</c> the number of decks.</summary>
[Reply(70)] public partial class GetCardsInfoP(int Gold, List<CardInfo> Cards, int GroupNum);
[Reply(71)] public partial class GetSkinInfoP(int SystemLevel, int PickTime, int NewSkin, List<int> Skins);
[Reply(72)] public partial class GetBrandGroupP(List<int> CardIds);
[Reply(73)] public partial class SetBrandGroupP;
[Reply(74)] public partial class UpgradeCardProgressP(List<int> CardIds);
[Reply(75)] public partial class SignMatchP(SignMatchResult Result);
[Reply(76)] public partial class CancelMatchSignP(bool Success);
[Reply(77)] public partial class GetStoreInfoP(int RefreshTimes, List<CommodityInfo> Infos);
[Reply(78)] public partial class BuyCommodityP(BuyCommodityResult Result);
[Reply(79)] public partial class RefreshStoreP(List<CommodityInfo> Infos);
[Reply(80)] public partial class GetMailableCardsP(List<MailableCard> Cards);
[Reply(81)] public partial class NoticeNewMailableCardP(MailableCard Card);
[Reply(82)] public partial class PickSkinP(PickSkinResult Result, int SkinId);
[Reply(83)] public partial class TenPickSkinP(List<int> MailableCards);
[Reply(85)] public partial class InviteFriendP(InviteResult Result);
[Reply(86)] public partial class NoticeInviteP(long FriendId);
[Reply(87)] public partial class NoticeReplyInviteP(bool Accept);
[Reply(88)] public partial class NoticeCancelInviteP;
[Reply(89)] public partial class DiamondPickSkinP(MailableCard Card);
[Reply(90)] public partial class PayPickSkinP(List<MailableCard> Cards);
[Reply(91)] public partial class SignRankedP(SignRankedResult Result);
[Reply(92)] public partial class GetRankedGameInfoP(int Rank, int Score);
[Reply(93)] public partial class GetRankedGameRanksP(List<RankInfo> Ranks);
[Reply(94)]
public partial class GetWinProbabilityP(
    bool IsNewSession, int SessionBattle, int SessionWin, int TotalBattle, int TotalWin, int Score);
[Reply(95)] public partial class GetRankedGroupP(List<int> CardIds);
[Reply(96)] public partial class SetRankedGroupP;

/// <summary>A card and the skin that it wears.</summary>
[Record] public partial class CardInfo(int CfgId, int SkinId);
[Record] public partial class CommodityInfo(int CfgId, int Number);
/// <summary>A card that can be sent by post: its own id and its configuration.</summary>
[Record] public partial class MailableCard(long CardId, int CfgId);
[Record] public partial class RankInfo(long PlayerId, int Score);

/// <summary>
/// The numbers follow the written order, so LevelVI is 3 and LevelV is 4: compare by position, not
/// by the numeral in the name. UpgradeCardProgressP returns card ids and no progress, which leaves
/// GetTutorialProgressP as the message that reports this value.
/// </summary>
public enum TutorialProgress { Base, Advanced, Challenge, LevelVI, LevelV, End }
/// <summary>
/// Answers only whether the search was accepted. The opponent and the battle id arrive later in
/// EnterBattleFieldP of NetMsg.CardBattle.
/// </summary>
public enum SignMatchResult { Success, InMatch, NoStamina, NoGroup }
/// <summary>
/// Sent by the client in BattleEndQ, which declares no reply. Zero is Win here, whereas a loser id
/// of 0 in the GameOver operation means a tie, so neither value can be cast from the other.
/// </summary>
public enum BattleResult { Win, Tie, Lost }
/// <summary>
/// BuyCommodityP carries this value alone, with no remaining stock or balance, so a caller must get
/// those from another message.
/// </summary>
public enum BuyCommodityResult { Success, NoMore, NoMoney }
/// <summary>
/// PickSkinP has a SkinId beside every result, so test for Success before using the id.
/// DiamondPickSkinP has no such result and carries only a card.
/// </summary>
public enum PickSkinResult { Success, Miss, NoTimes, LevelLimit }
/// <summary>
/// Tells the inviter whether the invitation went out, not whether it was taken up. The friend's
/// answer is a separate bool, sent with ReplyInviteQ and reported by NoticeReplyInviteP.
/// </summary>
public enum InviteResult { Success, NotOnline, NotFriend, Busy, InTutorial }
/// <summary>
/// The values are explicit because 2 is left out. Without them Invalid would become 2, and a
/// received 3 would match no name. A cast from 2 still succeeds in C# but yields an unnamed value,
/// so a switch over this enum needs a default branch.
/// </summary>
public enum SignRankedResult { Success = 0, NotInTime = 1, Invalid = 3 }
