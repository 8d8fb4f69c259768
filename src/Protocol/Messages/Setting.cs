/*
 * Covers the player's profile choices: heads, head frames, gift codes, achievements and the theme
 * index. Requests 190 to 198 name their reply type, except for setting a head and setting or
 * getting the theme index. Replies 149, 151 and 152 are named by no request here, so a client must
 * be ready to receive them unasked. CompoundReward comes from the player messages.
 */
using NetMsg.Player;

namespace NetMsg.Setting;

[Request(190)] public partial class SetHeadQ(int Index);
[Request<BuyHeadP>(191)] public partial class BuyHeadQ(int Index);
/// <summary>Collects a frame's reward, or wears the frame once that is done.</summary>
[Request<ClickFrameP>(192)] public partial class ClickFrameQ(int Index);
[Request<UseGiftCodeP>(193)] public partial class UseGiftCodeQ(string GiftCode);
[Request<GetHeadsInfoP>(194)] public partial class GetHeadsInfoQ;
[Request<GetHeadFramesP>(195)] public partial class GetHeadFramesQ;
[Request<GetAchievementInfoP>(196)] public partial class GetAchievementInfoQ;
[Request(197)] public partial class SetThemeIndexQ(int Index);
/// <summary>Answered by the push <see cref="NoticeThemeIndexP"/>.</summary>
[Request(198)] public partial class GetThemeIndexQ;

[Reply(144)] public partial class BuyHeadP(BuyHeadResult Result);
[Reply(145)] public partial class ClickFrameP(ClickFrameResult Result);
[Reply(146)] public partial class UseGiftCodeP(UseGiftCodeResult Result, CompoundReward? Reward);
/// <summary>One bit for each head that the player owns.</summary>
[Reply(147)] public partial class GetHeadsInfoP(BitArray Heads);
[Reply(148)] public partial class GetHeadFramesP(int InUseId, List<FrameInfo> Frames);
[Reply(149)] public partial class NewHeadFrameP(int Frame);
[Reply(150)] public partial class GetAchievementInfoP(List<AchievementInfo> Infos);
[Reply(151)] public partial class NoticeAchievementP(AchievementInfo Info);
[Reply(152)] public partial class NoticeThemeIndexP(int Index);

[Record] public partial class FrameInfo(int FrameId, bool GetedReward);
/// <summary><c>AchievementId</c> is an <see cref="AchievementType"/>.</summary>
[Record] public partial class AchievementInfo(int AchievementId, int Times);

public enum BuyHeadResult { Success, NoMoney, Again }
/// <summary>
/// Tells which of its two effects a click had. Unlike the other results here, 0 is the failure, so
/// an unset value doesn't read as success.
/// </summary>
public enum ClickFrameResult { Invalid, GetedReward, ChangedFrame }
/// <summary>
/// Comes with a nullable reward, so check this before reading it.
/// </summary>
public enum UseGiftCodeResult { Success, AlreadyUsed, AccountUsed, Invalid, NoRoom }
/// <summary>
/// None = 0 and End = 10 enclose the real kinds, 1 to 9. A new kind goes right before End, because
/// AchievementInfo carries the plain number.
/// </summary>
public enum AchievementType
{
    None,
    AppCommentTimes,
    MapFightWinTimes,
    CardFightWinTimes,
    FriendNumbers,
    CallTimes,
    MusicFightWinTimes,
    DriftBottleTimes,
    DragonEvolutionTimes,
    GetedEggTimes,
    End,
}
