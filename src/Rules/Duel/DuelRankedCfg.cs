using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class DuelRankedCfg
{
    [Stored] public string TotalStartTime = "";
    [Stored] public string TotalEndTime = "";
    [Stored] public string SeasonStartTime = "";
    [Stored] public string SeasonEndTime = "";
    [Stored] public int SeasonNumber;
    [Stored, Sprite] public string[] ImgHints = [];
    [Stored] public string RewardDescFmt = "";
    [Stored] public string ExtraTopDesc = "";
    [Stored] public string ExtraBottomDescFmt = "";
    [Stored, Sprite] public string[] RankIcons = [];
    [Stored, Sprite] public string[] RankBkgs = [];
    [Stored, Sprite] public string[] WatchBkgs = [];

    /// <summary>Ranks up to this one are highlighted in the ladder.</summary>
    [Stored] public int WatchMaxRank;
    [Stored] public int MaxRank;
}
