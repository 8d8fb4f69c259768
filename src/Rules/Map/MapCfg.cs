using Kelvarin.Data;
using NetMsg.Map;

namespace Kelvarin.Rules;

public sealed partial class WeightedFloat : WeightedRandomItem<float>;

public sealed partial class WeightedFloats : WeightedRandom<WeightedFloat>;

public sealed partial class MapCfg
{
    [Stored]
    public readonly partial record struct QuestRwd(int FoodCfgId, int Amount);

    public sealed partial class LvlSearchInfo
    {
        /// <summary>Targets that a search finds.</summary>
        [Stored] public int SearchNums;
        [Stored] public List<int> SearchIds = [];

        /// <summary>Distances of the targets, in metres.</summary>
        [Stored] public WeightedFloats Ranges = new();
    }

    /// <summary>Seconds.</summary>
    [Stored] public float UpdatePosInterval;

    /// <summary>Stamina.</summary>
    [Stored] public int SearchPrice;

    /// <summary>Metres of one unit of a trip.</summary>
    [Stored] public int UnitRange;

    /// <summary>Gold for each unit.</summary>
    [Stored] public int RoamPrice;

    /// <summary>Seconds for each unit.</summary>
    [Stored] public int RoamSpeed;
    [Stored] public int GuideMonsterId;

    /// <summary>Metres.</summary>
    [Stored] public int FightRange;
    [Stored] public List<LvlSearchInfo> _searchInfos = [];
    [Stored, Sprite] public string[] RewardIcos = [];
    [Stored, Sprite] public string[] TitleBkgs = [];

    /// <summary>By <see cref="NetMsg.Dragon.DragonAttribute"/>.</summary>
    [Stored, Sprite, AtLeast(4)] public string[] TripDragons = [];
    [Stored, AtLeast(3)] public string[] FighterPosNames = [];
    [Stored, Sprite] public string[] QuestIcon = [];
    [Stored] public string[] QuestDesc = [];
    [Stored] public QuestRwd[] QuestRwds = [];
    [Stored] public string HelpTitle = "";
    [Stored] public string RoamConfirmTitle = "";
    [Stored] public string RoamCancelName = "";
    [Stored] public string RoamConfirmName = "";
    [Stored] public string QuestRwdTitle = "";
    [Stored] public string DailyQuestTitle = "";
    [Stored] public string PowerShortageTitle = "";
    [Stored] public string GoldShortageTitle = "";
    [Stored] public string RechargeTime = "";
    [Stored] public string MapDragonsTitle = "";
    [Stored] public string TripLostTitle = "";
    [Stored] public string KeepTripName = "";
    [Stored] public string DropTripName = "";

    /// <summary>What the offer of a trip says, and what it says to a player who is on the way to another monster.</summary>
    [Stored] public string RoamDesc = "", RoamInsteadDesc = "";
    [Stored] public string EggFullTitle = "";
    [Stored] public string EggFullHint = "";
    [Stored] public string MissLocationTitle = "";
    [Stored] public string ContinueFightTxt = "";
    [Stored] public string CancelFightTxt = "";
    [Stored] public string FightText = "";
    [Stored] public string RoamText = "";
    [Stored] public string RoamingText = "";
    [Stored] public string RoamOverText = "";
    [Stored] public string RoamDownTime = "";
    [Stored] public string RoamCancelBtnText = "";
    [Stored] public string RoamEnterBattleText = "";

    public LvlSearchInfo GetSearchInfo(int appLevel) => _searchInfos[appLevel - 1];

    public QuestRwd GetQuestReward(int appLevel) => QuestRwds[appLevel - 1];

    /// <summary>
    /// Returns the monsters on the map after a search. The one that the player has paid to reach stays, in the place of a new one.
    /// </summary>
    public static List<TargetInfo> GetTargetsAfterSearch(List<TargetInfo> finds, TargetInfo? tripTarget) =>
        tripTarget is null ? finds : [tripTarget, .. finds.Where(find => find.Id != tripTarget.Id).Take(finds.Count - 1)];

    /// <summary>The sprite of a dragon on a trip.</summary>
    public string GetTripDragon(DragonCfg dragon) => TripDragons[(int)dragon.AttrType];

    /// <summary>Seconds of a trip of so many metres.</summary>
    public int GetRoamTime(float distance) => (int)(distance / UnitRange * RoamSpeed);

    /// <summary>Gold for a trip of so many metres.</summary>
    public int GetRoamPrice(float distance) => (int)MathF.Ceiling(distance / UnitRange * RoamPrice);
}
