using NetMsg.Setting;

namespace Kelvarin.Server;

/// <summary>A player's heads (avatars), frames and theme, and the achievements that unlock frames.</summary>
[StoredName("PlayerSettings", Aliases = ["Wardrobe"])]
sealed partial class PlayerSettings
{
    [Stored] public HashSet<int> Heads = [];
    [Stored] public int Head = 1;

    /// <summary>The current frame; 0 for none.</summary>
    [Stored] public int Frame;

    /// <summary>Frames whose reward was collected.</summary>
    [Stored] public HashSet<int> Rewarded = [];
    [StoredName("Achievements", Aliases = ["Deeds"])]
    [Stored] public Dictionary<AchievementType, int> Achievements = [];
    [Stored] public int Theme = 1;
    [Stored] public HashSet<string> UsedCodes = [];
}
