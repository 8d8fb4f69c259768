using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class ComboEffect
{
    [Stored] public int ComboCount;
    [Stored, Sprite] public string ComboImgae = "";
    [Stored, Template] public string Fireworks = "";
    [Stored, Sound] public string ComboAudio = "";

    /// <summary>By colour of the star.</summary>
    [Stored, Template] public string[] StarDeParticles = [];
    [Stored, Sound] public string StarDeAudio = "";
}

public sealed partial class PopStarCfg
{
    /// <summary>The size of the board.</summary>
    public const int RowNum = 10, ColNum = 10;

    [Stored, Template] public string StarPrefab = "";
    [Stored, Sprite] public string[] StarIcons = [];

    /// <summary>Seconds.</summary>
    [Stored] public float GenerateInterval;

    /// <summary>Seconds.</summary>
    [Stored] public float DropTime;

    /// <summary>Seconds.</summary>
    [Stored] public float DeleteInterval;
    [Stored] public List<int> _leftRwdScore = [];

    /// <summary>From this level on, each passed one gives stamina.</summary>
    [Stored] public int RewardLevel;

    /// <summary>The stamina for a passed level.</summary>
    [Stored] public int RewardNum;
    [Stored, Sound] public string BackgroundAudio = "";
    [Stored, Sound] public string LevelStartAudio = "";
    [Stored, Sound] public string LevelPassAudio = "";
    [Stored, Sound] public string GameOverAudio = "";

    /// <summary>From the smallest combo up.</summary>
    [Stored] public List<ComboEffect> ComboEffects = [];
    [Stored, Sprite] public string[] RankIcons = [];
    [Stored, Sprite] public string[] RankBkgs = [];
    [Stored] public int RankLimit;
    [Stored] public string HighestScoreFmt = "";

    /// <summary>The player's place in the ranking, by their best score.</summary>
    [Stored] public string OwnRankFmt = "";
    [Stored] public string LevelFmt = "";
    [Stored] public string NeedScoreFmt = "";
    [Stored, Slots(2)] public string DeleteTipsFmt = "";
    [Stored] public string PopupTitle = "";
    [Stored] public string RuleContent = "";
    [Stored, Slots(2)] public string RewardHintFmt = "";

    /// <summary>More than any level can bring: its whole board at once, and the bonus for an empty one.</summary>
    public int MaxLevelScore => GetScoreByDeleteCount(RowNum * ColNum) + GetRwdScoreByLeftCount(0);

    /// <summary>No level is over sooner: its stars appear and vanish one by one.</summary>
    public int MinLevelSeconds => (int)(RowNum * ColNum * (GenerateInterval + DeleteInterval));

    /// <summary>The score that passes a level.</summary>
    public static int GetScoreByLevel(int level) => level switch
    {
        1 => 1000,
        2 => 3000,
        >= 3 and <= 10 => 3000 * level - 3000,
        _ => 4000 * level - 13000,
    };

    public static int GetScoreByDeleteCount(int count) => 5 * count * count;

    /// <summary>The bonus for so many stars left at the end.</summary>
    public int GetRwdScoreByLeftCount(int count) => count < _leftRwdScore.Count ? _leftRwdScore[count] : 0;

    /// <summary>Null for a single star.</summary>
    public ComboEffect? GetComboEffect(int deCount) => deCount < 2 ? null : ComboEffects.Last(effect => effect.ComboCount <= deCount);
}
