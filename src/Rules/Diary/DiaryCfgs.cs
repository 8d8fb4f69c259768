using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum StandaloneDescType { AboutGame, AboutKelvarin, TrailingPlan }

public sealed partial class TransportPoint
{
    public enum PreviewPosType { Left, Right }

    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public string Describe = "";
    [Stored, Sprite] public string Preview = "";
    [Stored] public float PreviewAngle;
    [Stored] public PreviewPosType PreviewPos;
    [Stored] public Vector2 Position;
    [Stored, Sound] public string BGM = "";

    /// <summary>Actors that are gone once the player arrives.</summary>
    [Stored] public List<int> Disappears = [];

    /// <summary>Another object with the same values, which may be changed.</summary>
    public TransportPoint Copy() => (TransportPoint)MemberwiseClone();
}

public sealed partial class ChapterActor
{
    [Stored] public int NpcId;
    [Stored] public Vector2 SpawnPoint;
}

public sealed partial class ChapterCfg
{
    [Stored] public int Id;
    [Stored] public string Titile = "";
    [Stored] public TransportPoint[] Transports = [];
    [Stored] public ChapterActor[] Actors = [];
}

public sealed partial class DiaryReward
{
    [Stored] public Diary.RewardType Type;
    [Stored] public int GiftId;
    [Stored] public int AppId;
    [Stored] public string UnlockDesc = "";
    [Stored] public int RwdAmount;
    [Stored, Sprite] public string RwdIcon = "";
    [Stored] public string RwdName = "";
}

public sealed partial class DiaryCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";

    /// <summary>What opening the diary needs and costs, in duel coins.</summary>
    [Stored] public int SystemLevel;

    /// <summary>What opening the diary needs and costs, in duel coins.</summary>
    [Stored] public int Gold;
    [Stored, Scene] public string Scene = "";
    [Stored, Video] public string EnterCg = "";
    [Stored, Sprite] public string Cover = "";
    [Stored, Sprite] public string RereadBkg = "";
    [Stored] public ChapterCfg[] _chapters = [];
    [Stored] public DiaryReward[] Rewards = [];

    public int ChapterCount => _chapters.Length;

    public ChapterCfg GetChapter(int chapterId) => _chapters[chapterId - 1];
}

public sealed partial class DiaryStandaloneDesc
{
    [Stored] public StandaloneDescType DescType;
    [Stored] public string ContentDesc = "";
    [Stored, Sprite] public string ButtonIcon = "";
    [Stored] public string ButtonTxt = "";
}

[AtLeast(1)]
public sealed partial class DiaryCfgs : ScriptIdCfg<DiaryCfg>
{
    [Stored] public Diary.StringCfg Strings = new();
    [Stored] public DiaryStandaloneDesc[] StandaloneDescs = [];
    [Stored] public string BookingUrl = "";
    [Stored, Sprite] public string TransportCloseIcon = "";
    [Stored] public string TransportCloseDesc = "";
    [Stored] public string StartGame = "";
    [Stored] public string ReStartGame = "";

    /// <summary>Asked before a finished story is wiped, and the answer that keeps it.</summary>
    [Stored] public string RestartQuestion = "", VisitTown = "";

    /// <summary>Actors that stand there when a new story begins.</summary>
    [Stored] public int[] InitActors = [];
    [Stored] public string QQKey = "";
    [Stored] public string QQOpenFailed = "";
}
