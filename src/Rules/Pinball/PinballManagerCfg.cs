using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class PinballManagerCfg
{
    public sealed partial class CandyInfo
    {
        [Stored] public int CandyId;
        [Stored] public Vector3 Scale;
        [Stored] public float RotateSpeed;
    }

    [Stored] public Vector3 StartPoint;
    [Stored] public Vector3 ResetPoint;

    /// <summary>Stamina.</summary>
    [Stored] public int RevivePrice;
    [Stored] public int ResetTime;
    [Stored] public string ResetDesc = "";
    [Stored] public Color ResetColor;
    [Stored, Font, AtLeast(2)] public string[] ResetFonts = [];
    [Stored, AtLeast(2)] public int[] ResetFontSizes = [];
    [Stored] public string TreasureTrigger = "";
    [Stored] public string TitleStore = "";
    [Stored] public string TitleBack = "";
    [Stored] public string TitleContinue = "";
    [Stored] public string TitleSkillInfo = "";
    [Stored] public string BackNormalDesc = "";
    [Stored] public string BackWinDesc = "";
    [Stored] public string StoreBtnDesc = "";
    [Stored, AtLeast(2)] public string[] BackBtnDescs = [];
    [Stored, AtLeast(2)] public string[] ContinueBtnDescs = [];
    [Stored] public string WinConfirmBtnDesc = "";
    [Stored] public string ContinueHint = "";
    [Stored] public string WinHint = "";
    [Stored, Sound] public string SpawnBall = "";
    [Stored, Sound] public string GameStart = "";
    [Stored, Sound] public string LostBall = "";
    [Stored, Sound] public string MissionFail = "";
    [Stored, Sound] public string MissionFinish = "";
    [Stored, Sound] public string HitCandy = "";
    [Stored, Sound] public string HitChest = "";
    [Stored, Sound] public string EnterShop = "";
    [Stored, Sound] public string OutShop = "";
    [Stored, Sound] public string FlipperUp = "";
    [Stored, Sound] public string FlipperDown = "";
    [Stored, Sound] public string StartKicker = "";
    [Stored, Sound] public string Kicker = "";
    [Stored, Sound] public string HitRebound = "";
    [Stored, Sound] public string EnterBlackhole = "";
    [Stored, Sound] public string EnterWormhole = "";
    [Stored, Sound] public string OutWormhole = "";
    [Stored, Sound] public string EnterDragonHead = "";
    [Stored, Sound] public string OutDragonHead = "";
    [Stored, Sound] public string HitBumber = "";
    [Stored, Sound] public string HitCard = "";
    [Stored, Sound] public string RefreshCard = "";
    [Stored, Sound] public string HitTarget = "";
    [Stored, Sound] public string HitBoss = "";
    [Stored, Sound] public string HitFlag = "";
    [Stored, Sound] public string BibiLeft = "";
    [Stored, Sound] public string BibiRight = "";

    /// <summary>Candies on the table in a round.</summary>
    [Stored] public int CandyNumber;
    [Stored] public CandyInfo[] CandyInfos = [];
    [Stored] public Vector3[] CandyPoints = [];
    [Stored, Template] public string HitCandyEffect = "";
    [Stored] public float HitCandyEffectTime;

    /// <summary>Balls at that level of the music app.</summary>
    [Stored] public List<int> AppLvlLimits = [];

    /// <summary>The balls with which a round starts; a level beyond the list has those of the last entry.</summary>
    public int BallsAt(int appLevel) => AppLvlLimits[Math.Clamp(appLevel, 1, AppLvlLimits.Count) - 1];
}
