/*
 * Declares the messages for a player's dragons: listing, equipping, feeding, upgrading, fusing and
 * releasing them. The import supplies EquipInfo, which a dragon holds or has as null, and
 * UpgradeP, which answers both DragonEquipUpgradeQ and the bag's own UpgradeQ. As UpgradeP carries
 * no id, the caller has to remember which item it asked about. NewDragonP is named by no request
 * and arrives as a push.
 */
using NetMsg.Equip;

namespace NetMsg.Dragon;

[Request<GetDragonsP>(30)] public partial class GetDragonsQ;
[Request<UnInstallDragonP>(31)] public partial class UnInstallDragonQ(int DragonId);
[Request(32)] public partial class PutEquipOnQ(int DragonId, int EquipId);
[Request(33)] public partial class UnwieldEquipQ(int DragonId);
[Request<UpgradeP>(34)] public partial class DragonEquipUpgradeQ(int DragonId);
[Request(35)] public partial class DragonEquipResolveQ(int DragonId);
[Request(36)] public partial class DragonEvolutionQ(int DragonId, int EquipId);
[Request(37)] public partial class DragonUpgradeQ(int DragonId);
[Request<DragonFuseP>(38)] public partial class DragonFuseQ(int DragonId, int SacrificeId);
[Request(39)] public partial class DragonBreakQ(int DragonId);
[Request(40)] public partial class EatFoodQ(int DragonId, int FoodId);
[Request(41)] public partial class UpdateHpQ(int DragonId, int Health);
[Request(42)] public partial class ModifyNameQ(int DragonId, string Name);

[Reply(15)] public partial class GetDragonsP(List<DragonInfo> Dragons);
[Reply(16)] public partial class UnInstallDragonP(UnInstallDragonResult Result, int ExpInc);
[Reply(17)] public partial class DragonFuseP(DragonFuseResult Result);
[Reply(18)] public partial class NewDragonP(DragonInfo Info);

/// <summary>The defences may be negative, and stand in another order than those of the equipment.</summary>
[Record]
public partial class DragonInfo(
    string Name, bool IsBreaked, int DragonId, int CfgId, int CharacterId, int Level, int Exp, int Hp, int HpMax, int HpBase, int Sp,
    int SpMax, int Attack, int AttackBase, [Zigzag] int FireDef, [Zigzag] int IceDef, [Zigzag] int StormDef, [Zigzag] int PoisonDef,
    int HappyExp, int GrowthExp, int FriendExp, EquipInfo? Equip);

/// <summary>The element of a dragon, an egg's slot or a monster.</summary>
public enum DragonAttribute { Ice, Fire, Storm, Poison }
/// <summary>
/// UnInstallDragonP carries ExpInc beside either result, so read this value before applying the
/// increase.
/// </summary>
public enum UnInstallDragonResult { Success, IsFighter }
/// <summary>
/// DragonFuseQ names two dragons, but the result does not say which of them NotExists or InFight
/// refers to.
/// </summary>
public enum DragonFuseResult { Success, NotExists, InFight, EquipFull, NeedLevel }
