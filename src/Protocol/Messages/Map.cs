namespace NetMsg.Map;

[Request<GetMapInfoP>(14)] public partial class GetMapInfoQ;
/// <summary>The monsters that the client has found.</summary>
[Request(15)] public partial class SearchQ(List<TargetInfo> Targets);
/// <summary>Walks towards a target that is out of reach.</summary>
[Request(16)] public partial class RoamToTargetQ(int TargetId, int Distance);
[Request(17)] public partial class CancelRoamQ;
[Request(18)] public partial class FightWithTargetQ(int TargetId);
[Request(19)] public partial class SelectFighterQ(int Pos, int DragonId);
[Request(20)] public partial class UpdateLocationQ(float Longitude, float Latitude);
[Request(21)] public partial class FightResultQ(bool IsWin);
/// <summary>What a won fight brought.</summary>
[Request(22)]
public partial class GetMonsterRewardQ(
    int MonsterId, int Gold, List<MonsterExpRewardInfo> Exps, MonsterExtraRawardType Type, int Param, int Number);
[Request(23)] public partial class FighterLeaveQ(FighterPos Pos);
[Request<GetDiaryQuestP>(24)] public partial class GetDiaryQuestQ;
[Request(25)] public partial class GetDiaryQuestRewardQ;

[Reply(10)] public partial class GetMapInfoP(MapInfo Info);
/// <summary><c>State</c> has bit 1 to n for the monsters beaten and the next one for the reward.</summary>
[Reply(11)] public partial class GetDiaryQuestP(BitVector32 State, List<int> Targets);

[Record] public partial class TargetInfo(int Id, float Longitude, float Latitude, TargetReward Reward);
[Record]
public partial class MapInfo(
    int CurrentTarget, int RoamTimeStamp, float Longitude, float Latitude, List<int> Fighters, List<TargetInfo> Targets)
{
    /// <summary>The monster that the player travels to; null without a trip.</summary>
    public TargetInfo? TripTarget => Targets.Find(target => target.Id == CurrentTarget);
}
[Record] public partial struct MonsterExpRewardInfo(int DragonId, int Exp);

public enum TargetReward { None, Candy, Diamond, Egg }
public enum FighterPos { Left, Centre, Right }
public enum MonsterExtraRawardType { None, Food, Diamond, Egg }

public static class FigtherPosExtend
{
    /// <summary>The two other places, from left to right.</summary>
    public static List<FighterPos> GetOthers(this FighterPos pos) =>
        [.. new[] { FighterPos.Left, FighterPos.Centre, FighterPos.Right }.Where(p => p != pos)];
}
