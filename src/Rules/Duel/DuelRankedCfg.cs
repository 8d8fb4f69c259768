using System.Globalization;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class DuelRankedCfg
{
    const string DateFormat = "yyyy.MM.dd";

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

    /// <summary>The number of the season at this time. Past the table's last day it is one higher, until the table is renewed.</summary>
    public int SeasonAt(DateTime now)
    {
        var end = DateTime.ParseExact(SeasonEndTime, DateFormat, CultureInfo.InvariantCulture);
        return now.Date > end ? SeasonNumber + 1 : SeasonNumber;
    }
}
