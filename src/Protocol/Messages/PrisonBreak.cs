namespace NetMsg.PrisonBreak;

[Request<UnLockedP>(222)] public partial class UnLockedQ;
[Request<GetStoreInfoP>(223)] public partial class GetStoreInfoQ;
[Request<GetFoldersStateP>(224)] public partial class GetFoldersStateQ;
[Request(225)] public partial class BuyCommodityQ(int CfgId);
[Request<RefreshStoreP>(226)] public partial class RefreshStoreQ;
/// <summary>0 opens the game itself, any other number that folder.</summary>
[Request(227)] public partial class ReqUnLockQ(int Index);

[Reply(162)] public partial class UnLockedP(bool UnLocked);
[Reply(163)] public partial class GetStoreInfoP(int RefreshTimes, List<CommodityInfo> Infos);
/// <summary>Bit n is set once folder n is open.</summary>
[Reply(164)] public partial class GetFoldersStateP(BitVector32 LockState);
[Reply(165)] public partial class RefreshStoreP(List<CommodityInfo> Infos);

[Record] public partial struct CommodityInfo(int CfgId, int Number);
