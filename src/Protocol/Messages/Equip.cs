namespace NetMsg.Equip;

[Request<GetEquipBagP>(26)] public partial class GetEquipBagQ;
[Request<UpgradeP>(27)] public partial class UpgradeQ(int EquipId);
[Request(28)] public partial class ResolveQ(int EquipId);
/// <summary>A change of the upgrade material, up or down.</summary>
[Request(29)] public partial class ModifyMaterialQ([Zigzag] int Inc);

[Reply(12)] public partial class GetEquipBagP(int Material, List<EquipInfo> Equips);
/// <summary><c>Info</c> says what the upgrade brought; there is none when it was refused.</summary>
[Reply(13)] public partial class UpgradeP(UpgradeResult Result, UpgradeIncInfo? Info);
[Reply(14)] public partial class NoticeNewEquipP(EquipInfo Equip);

[Record]
public partial class EquipInfo(
    int EquipId, int CfgId, int Level, int Health, int Attack, int IceDef, int FireDef, int StormDef, int PoisonDef);
[Record] public partial struct UpgradeIncInfo(int Health, int Attack, int IceDef, int FireDef, int StormDef, int PoisonDef);

public enum UpgradeResult { Success, MaxLevel, NoGold, NoMaterial }
