using Kelvarin.Data;
using NetMsg.Hatch;

namespace Kelvarin.Rules;

public sealed partial class SmashCountInfo
{
    [Stored] public int GrowpExp;
    [Stored] public int Times;
}

public sealed partial class HatchCfg
{
    /// <summary>From the highest growth down to 0.</summary>
    [Stored] public SmashCountInfo[] _smashCountInfo = [];
    [Stored] public int InitGrowthExp;
    [Stored] public int GrowIncWhenNotNeed;
    [Stored] public int GrowIncWhenIsNeed;
    [Stored, Sound] public string GrowAnimAudio = "";

    /// <summary>Seconds of hatching for each slot of the egg.</summary>
    [Stored] public int SlotOpenTime;
    [Stored, Sprite, AtLeast(5)] public string[] Backgrounds = [];
    [Stored, Template] public string HatchAnim = "";
    [Stored, Sound] public string HatchAnimAudio = "";
    [Stored] public int[] _speedUpCost = [];
    [Stored] public int AdTimes;

    /// <summary>For an egg that can't grow enough for friendship: its slots, and its highest growth.</summary>
    [Stored, Slots(2)] public string GrowthLimit = "";

    /// <summary>For an egg that can grow enough for friendship: its slots, and its highest growth.</summary>
    [Stored, Slots(2)] public string FriendlyGrowth = "";

    /// <summary>Taps that open an egg of that growth.</summary>
    public int GetSmashCount(int growp) => Array.Find(_smashCountInfo, step => step.GrowpExp <= growp)?.Times ?? 0;

    public int GetSystemLvlSpeedUpCost(int appLevel) => _speedUpCost[appLevel - 1];

    /// <summary>When an egg with so many slots can be opened, in seconds like the time now.</summary>
    public int GetHatchTime(int now, int slots) => GetHatchWait(slots).Begin(now);

    public Cooldown GetHatchWait(int slots) => new(SlotOpenTime * slots);

    /// <summary>Growth for an egg that is put into a slot.</summary>
    public int GetGrowth(EggType slot, EggType given) => slot == given ? GrowIncWhenIsNeed : GrowIncWhenNotNeed;

    /// <summary>Says how far an egg can grow if every empty slot gets the egg that it needs.</summary>
    public string DescribeGrowth(int slots, int growth, int emptySlots)
    {
        int limit = growth + emptySlots * GrowIncWhenIsNeed;
        return string.Format(limit >= Dragon.MaxPropertyValue ? FriendlyGrowth : GrowthLimit, slots, limit);
    }
}
