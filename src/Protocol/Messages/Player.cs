using NetMsg.App;
using NetMsg.Gate;

namespace NetMsg.Player;

[Request(146)] public partial class ChangeNameQ(string Name);
[Request(147)] public partial class SetGuideQ(int Flag);
/// <summary><c>Tags</c> holds the <see cref="PlayerDynamicTag"/> bits that are wanted; the reply repeats them.</summary>
[Request<GetPlayerDynamicP>(148)] public partial class GetPlayerDynamicQ(BitVector32 Tags, long PlayerId);
[Request<GetPlayerDynamicP>(149)] public partial class GetPlayersDynamicQ(BitVector32 Tags, List<long> PlayerIds);
[Request(150)] public partial class ChangeIdleQ(bool Idle);
[Request(151)] public partial class UpgradeSystemLevelQ;
[Request<GetPayNotifyUrlP>(152)] public partial class GetPayNotifyUrlQ;
[Request<GetPayFlagsP>(153)] public partial class GetPayFlagsQ;

/// <summary>Follows a successful log-in and fills the player. <c>Guides</c> has a bit for each guide shown.</summary>
[Reply(113)]
public partial class LoginInfoP(
    long PlayerId, Sex Sex, int Age, int Gold, int Diamond, int DataExp, int Stamina, BitArray Guides, int RecoveryStaminaStartTime,
    int TodayOnlineTime, AppsInfo Apps);
[Reply(114)] public partial class DayRefreshP;
/// <summary>The new total.</summary>
[Reply(115)] public partial class RecoveryStaminaP(int Stamina);
[Reply(116)] public partial class GetPlayerDynamicP(BitVector32 Tags, List<PlayerDynamic> Dynamics);
[Reply(117)] public partial class GetPayNotifyUrlP(string Url);
/// <summary>One bit for each pay row that was bought once.</summary>
[Reply(118)] public partial class GetPayFlagsP(BitArray Flags);

/// <summary>One value for each bit of the tags, the lowest bit first: numbers in <c>Numerics</c>, the name in <c>Strings</c>.</summary>
[Record] public partial class PlayerDynamic(long PlayerId, List<int> Numerics, List<string> Strings);

/// <summary>One reward: what its kind takes from <c>Args</c> and <c>Amount</c> is the player's business.</summary>
[Record] public partial class CompoundReward(RewardType Type, List<int> Args, int Amount);

public enum RewardType
{
    Gold,
    Diamond,
    Stamina,
    Material,
    DuelGold,
    Postage,
    Ticket,
    DataExp,
    Head,
    Food,
    Gift,
    Egg,
    MailableCard,
    Equip,
    PickSkin,
    GiftPackage,
    Skin,
}

[Flags]
public enum PlayerDynamicTag { Head = 1, HeadFrame = 2, Online = 4, Idle = 8, CardProcess = 16, Name = 32 }
