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
    [Stored] public string RewardMailTitle = "";

    /// <summary>{0} is the rank of the ended season.</summary>
    [Stored] public string RewardMailFmt = "";
    [Stored, Sprite] public string[] RankIcons = [];
    [Stored, Sprite] public string[] RankBkgs = [];
    [Stored, Sprite] public string[] WatchBkgs = [];

    /// <summary>Ranks up to this one are highlighted in the ladder.</summary>
    [Stored] public int WatchMaxRank;
    [Stored] public int MaxRank;

    /// <summary>The season of this day. The table gives the first one, in whole months; others of the same length follow it.</summary>
    public Season SeasonAt(DateTime now)
    {
        var start = Parse(SeasonStartTime);
        int length = MonthsBetween(start, Parse(SeasonEndTime).AddDays(1));
        int passed = Math.Max(0, MonthsBetween(start, now) / length);
        return new(SeasonNumber + passed, start.AddMonths(passed * length), start.AddMonths((passed + 1) * length).AddDays(-1));
    }

    static DateTime Parse(string date) => DateTime.ParseExact(date, DateFormat, CultureInfo.InvariantCulture);

    static int MonthsBetween(DateTime from, DateTime to) => (to.Year - from.Year) * 12 + to.Month - from.Month;

    /// <summary>A ranked season, from its first to its last day.</summary>
    public readonly record struct Season(int Number, DateTime Start, DateTime End)
    {
        public override string ToString() =>
            $"{Start.ToString(DateFormat, CultureInfo.InvariantCulture)}-{End.ToString(DateFormat, CultureInfo.InvariantCulture)}";
    }
}
