using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class ParallelWorldCfg
{
    /// <summary>Characters in a bottle's note.</summary>
    public const int MaxBottleLength = 60;

    public sealed partial class Hint
    {
        [Stored] public string FirstDesc = "";
        [Stored] public string SecondDesc = "";
    }

    [StoredName("ParallelWorldLevelLimit")]
    public sealed partial class LevelLimit
    {
        [Stored] public int EggRewardNum;
        [Stored] public int ChangeThemeTimes;
        [Stored] public int CheckTimes;
    }

    /// <summary>Seconds that a bottle is on its way.</summary>
    [Stored] public int CoolDownTime;
    public Cooldown BottleWait => new(CoolDownTime);

    [Stored] public string[] Themes = [];
    [Stored] public string[] ThemeDescs = [];
    [Stored] public string EggFullHint = "";
    [Stored] public string GoSellBtnTxt = "";
    [Stored] public Hint DefaultHint = new();
    [Stored] public int ClickTimes;
    [Stored] public Hint[] RandomHints = [];
    [Stored] public LevelLimit[] _levelLimits = [];
    [Stored, Template] public string StarParticle = "";
    [Stored, Sprite] public string[] ThemeSprites = [];
    [Stored, Sprite] public string[] LeftBtnSprites = [];
    [Stored] public string[] EditingBtnTexts = [];
    [Stored] public string ThemeTimesFmt = "";
    [Stored] public string[] CheckBtnTexts = [];
    [Stored] public string[] NoteBtnText = [];
    [Stored, Sprite] public string[] CubeSprites = [];
    [Stored] public string[] CubeDescs = [];

    public int GetEggRewardNum(int level) => _levelLimits[level - 1].EggRewardNum;

    public int GetChangeThemeTimes(int level) => _levelLimits[level - 1].ChangeThemeTimes;

    public int GetCheckTimes(int level) => _levelLimits[level - 1].CheckTimes;
}
