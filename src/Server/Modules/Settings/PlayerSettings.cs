using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>Heads, frames and the theme, with the deeds that earn frames.</summary>
[StoredName("PlayerSettings", Aliases = ["Wardrobe"])]
sealed partial class PlayerSettings
{
    [Stored] public HashSet<int> Heads = [];
    [Stored] public int Head = 1;

    /// <summary>Worn now; 0 for none.</summary>
    [Stored] public int Frame;

    /// <summary>Frames whose reward was collected.</summary>
    [Stored] public HashSet<int> Rewarded = [];
    [StoredName("Achievements", Aliases = ["Deeds"])]
    [Stored] public Dictionary<AchievementType, int> Achievements = [];
    [Stored] public int Theme = 1;
    [Stored] public HashSet<string> UsedCodes = [];
}
