/*
 * Declares the messages that take an egg through identifying, analysing, hatching, speeding up and
 * smashing, or sell it. Identify, Analyze and Hatch each answer with their own result enum, while
 * steps such as SmashEggQ and SacrificeQ declare no reply. NoticeNewEggsP is named by no request,
 * so new eggs can turn up at any time.
 */
namespace NetMsg.Hatch;

[Request<GetHatchInfoP>(154)] public partial class GetHatchInfoQ;
[Request<GetHatchEggInfoP>(155)] public partial class GetHatchEggInfoQ(int EggId);
[Request<IdentifyP>(156)] public partial class IdentifyQ(int EggId);
[Request(157)] public partial class SellQ(int EggId);
[Request<AnalyzeP>(158)] public partial class AnalyzeQ(int EggId);
[Request<HatchP>(159)] public partial class HatchQ(int EggId);
/// <summary>Feeds the victim to the egg that hatches.</summary>
[Request(160)] public partial class SacrificeQ(int Slot, int EggId, int Victim);
/// <summary>The dragon that hatched comes as a push.</summary>
[Request(161)] public partial class SmashEggQ(int EggId);
[Request(162)] public partial class SpeedUpQ(int EggId);
[Request<GetAdSpeedTimesP>(163)] public partial class GetAdSpeedTimesQ;
[Request(164)] public partial class AdSpeedUpQ(int EggId);

[Reply(119)] public partial class GetHatchInfoP(List<EggInfo> Eggs);
[Reply(120)] public partial class GetHatchEggInfoP(HatchEggInfo HatchEgg);
[Reply(121)] public partial class IdentifyP(int CfgId, List<EggType> Slot, IdentifyResult Result);
[Reply(122)] public partial class AnalyzeP(AnalyzeResult Result);
[Reply(123)] public partial class HatchP(HatchResult Result);
[Reply(124)] public partial class NoticeNewEggsP(List<EggInfo> News);
[Reply(125)] public partial class GetAdSpeedTimesP(int Times);

[Record] public partial class EggInfo(int EggId, int CfgId, bool Analyzed, List<EggType> Slot);
[Record]
public partial class HatchEggInfo(
    int EggId, int CfgId, bool Analyzed, List<EggType> Slot, List<int> Sacrifices, int HatchTime, int GrowthExp);

/// <summary>
/// The first four members have the same numbers as DragonAttribute, so 0 to 3 convert by cast.
/// Undefined is 4 and has no counterpart there; test for it first.
/// </summary>
public enum EggType { Ice, Fire, Storm, Poison, Undefined }
/// <summary>
/// IdentifyP carries a CfgId and slots beside every result, refusals included.
/// </summary>
public enum IdentifyResult { Succ, NeedMoreGold, Other }
public enum AnalyzeResult { Succ, NeedMoreDiamon }
/// <summary>
/// None is 1 here, not the zero value; zero is Success.
/// </summary>
public enum HatchResult { Success, None, Limit, Undefined }
