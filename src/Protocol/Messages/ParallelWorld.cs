/*
 * Carries the drift bottle exchange: a client asks for the current state, sends, fetches or
 * cancels a bottle, moves on to the reward and its confirmation, and plays a scored game with a
 * ranking. Requests use ids 123 to 135 and replies 97 to 106, two separate number ranges. A
 * request that expects an answer names the reply type in its attribute; changing the theme,
 * passing the game and watching an ad name none.
 */
namespace NetMsg.ParallelWorld;

[Request<GetParallelWorldP>(123)] public partial class GetParallelWorldQ;
[Request<CancelMakeBottleP>(124)] public partial class CancelMakeBottleQ;
[Request<SendDriftBottleP>(125)] public partial class SendDriftBottleQ(int Theme, string Info);
[Request(126)] public partial class ChangeThemeQ;
[Request<GetDriftBottleP>(127)] public partial class GetDriftBottleQ;
[Request<ChangeToRewardP>(128)] public partial class ChangeToRewardQ;
[Request<ChangeToConfirmP>(129)] public partial class ChangeToConfirmQ;
[Request<GetMatchRewardP>(130)] public partial class GetMatchRewardQ;
[Request<GetPopStarP>(131)] public partial class GetPopStarQ;
[Request(132)] public partial class PassGameQ(int Score, bool HasReward);
[Request<GetSelfRankP>(133)] public partial class GetSelfRankQ;
[Request<GetRankP>(134)] public partial class GetRankQ(int Start, int Number);
[Request(135)] public partial class WatchAdQ;

/// <summary><c>CoolTime</c> is the server second at which the current wait ends.</summary>
[Reply(97)] public partial class GetParallelWorldP(ParallelWorldState State, [Zigzag] int CoolTime, int ThemeTimes, int MatchTimes);
[Reply(98)] public partial class CancelMakeBottleP(ChangeStateResult Result);
[Reply(99)] public partial class SendDriftBottleP(ChangeStateResult Result);
[Reply(100)] public partial class GetDriftBottleP(GetDriftBottleResult Result, DriftBottleInfo? Info);
[Reply(101)] public partial class ChangeToRewardP(ChangeStateResult Result);
[Reply(102)] public partial class ChangeToConfirmP(ChangeStateResult Result);
[Reply(103)] public partial class GetMatchRewardP(ChangeStateResult Result);
[Reply(104)] public partial class GetPopStarP(int Score, int AdTimes);
[Reply(105)] public partial class GetSelfRankP(int Rank);
[Reply(106)] public partial class GetRankP(List<RankInfo> Ranks);

[Record] public partial class DriftBottleInfo(long PlayerId, string PlayerName, int Theme, string Info);
[Record] public partial class RankInfo(long PlayerId, int Score);

/// <summary>
/// Numbered by position from Make = 0 to ConfirmReward = 5, so a member inserted in between
/// renumbers the later ones.
/// </summary>
public enum ParallelWorldState { Make, WaitToMake, WaitToMatch, Match, Reward, ConfirmReward }
/// <summary>
/// Shared by the five replies that carry nothing but an outcome, so a new member concerns them all.
/// </summary>
public enum ChangeStateResult { Success, StateError }
/// <summary>
/// Travels beside a nullable DriftBottleInfo, so a reader has to allow for a reply without a
/// bottle.
/// </summary>
public enum GetDriftBottleResult { Success, StateError, NoTimes }
