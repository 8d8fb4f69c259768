using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class Quest
{
    [Stored] public string Title = "";
    [Stored] public string UnlockTip = "";
    [Stored] public string Content = "";
    [Stored] public int[] RewardCards = [];
    [Stored] public int ChallengeCfgId;
}

public sealed partial class SkinPool
{
    [Stored] public string PoolName = "";
    [Stored] public string DrawRatio = "";

    /// <summary>The chance that a draw gives a skin; <see cref="DrawRatio"/> is how the player reads it.</summary>
    [Stored] public int SkinPercent;
    [Stored] public int LvlLimit;
    [Stored] public int[] Skins = [];
    [Stored] public string UpperDesc = "";
    [Stored] public string LowerDesc = "";
}

public sealed partial class DuelCfg : StoreCfg
{
    public override int OfferCount => 6;
    public override int RedrawCost => RefreshCost;

    [Stored]
    public readonly partial record struct Time(int Hour, int Minute, int Second)
    {
        public TimeSpan TimeSpan => new(Hour, Minute, Second);
    }

    [Stored]
    public readonly partial record struct TimeSegment(Time Start, Time End);

    [Stored] public Color EntryOpenColor;
    [Stored] public Color EntryCloseColor;
    [Stored, Sprite] public string[] EntryNameSprites = [];
    [Stored] public string SportCloseDesc = "";

    /// <summary>Daily hours in which ranked matches are open.</summary>
    [Stored, AtLeast(1)] public List<TimeSegment> RankOpenSegment = [];
    [Stored] public string RankNeedTime = "";
    [Stored] public int RankOpenLevel;
    [Stored] public string RankNeedLvl = "";

    /// <summary>Seconds of matching before it can be cancelled.</summary>
    [Stored] public int CancelNeedTime;

    /// <summary>Seconds of matching before the computer takes the other seat.</summary>
    [Stored] public int StartAITime;
    [Stored] public string[] Hints = [];
    [Stored] public int PowerCost;
    [Stored, Sprite] public string[] DeckEditBkgs = [];

    /// <summary>A name for each of a player's deck slots.</summary>
    [Stored, AtLeast(1)] public string[] DeckNames = [];

    /// <summary>Entry 0 for normal matches, 1 for ranked ones.</summary>
    [Stored] public DeckCardLimt[] DecksCardLimt = [];
    [Stored, Sprite] public string[] LockImgs = [];
    [Stored, Sprite] public string[] DecorateImgs = [];
    [Stored] public Quest[] Quests = [];
    [Stored, Sprite] public string[] SkinCardLabelBkgs = [];
    [Stored] public string[] SkinCardLabelTexts = [];
    [Stored] public Color[] SkinCardLabelColors = [];
    [Stored] public SkinPool[] SkinPools = [];
    [Stored] public int DailyDraws;
    [Stored] public string SkinPoolPreviewHint = "";
    [Stored] public string SkinPoolEquipHint = "";
    [Stored, Template] public string DrawPrefabName = "";
    [Stored, Sound] public string DrawAnimAudio = "";
    [Stored] public string DrawNoTimes = "";

    /// <summary>Replaces a pool's odds once the player has all of its skins.</summary>
    [Stored] public string DrawPoolComplete = "";
    [Stored] public string DrawLevelLimit = "";
    [Stored] public string DrawTitleSkin = "";
    [Stored] public string DrawTitleFood = "";
    [Stored] public string DrawDescSkin = "";

    /// <summary>Replaces <see cref="DrawDescSkin"/> for a skin whose card the player doesn't own yet.</summary>
    [Stored] public string DrawDescSkinToCome = "";
    [Stored] public int DrawFoodId;
    [Stored] public int DrawFoodNum;
    [Stored, Slots(2)] public string DrawDescFoodFmt = "";
    [Stored, Sprite] public string DrawFoodCardIcon = "";

    /// <inheritdoc cref="StoreCfg.RedrawCost"/>
    [Stored] public int RefreshCost;
    [Stored] public string UpgradeHint = "";

    /// <summary>How long it is from this time of day until ranked matches open; zero while they are open.</summary>
    public TimeSpan TimeUntilRankOpens(TimeSpan now)
    {
        foreach (var (start, end) in RankOpenSegment)
        {
            if (now < start.TimeSpan) return start.TimeSpan - now;
            if (now < end.TimeSpan) return TimeSpan.Zero;
        }
        return RankOpenSegment[0].Start.TimeSpan - now + TimeSpan.FromDays(1);
    }
}
