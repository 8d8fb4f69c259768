using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Texts of the chat app.</summary>
public sealed partial class Str
{
    [Stored] public string AgreeBnt = "";
    [Stored] public string RefuseBnt = "";
    [Stored] public string ReqSend = "";
    [Stored] public string Accept = "";
    [Stored] public string ReqRecevie = "";
    [Stored] public string Refused = "";
    [Stored] public string RoomAccepted = "";
    [Stored] public string RoomRefused = "";
    [Stored, Slots(1)] public string RoomBeAccepted = "";
    [Stored, Slots(1)] public string RoomBeRefused = "";
    [Stored] public string BeRefused = "";
    [Stored, Slots(1)] public string JoinInMessage = "";
    [Stored, Slots(1)] public string ExitMessage = "";
    [Stored] public string VoiceContent = "";
    [Stored] public string PictureContent = "";
    [Stored, Slots(1)] public string OfflieMessage = "";
    [Stored, Slots(1)] public string LoginMessage = "";
    [Stored] public string NoPower = "";
    [Stored] public string NotInBuyTime = "";
    [Stored] public string[] BtnFuncText = [];
    [Stored] public string UnlockAppTitle = "";
}

public sealed partial class ActivityRewardInfo
{
    /// <summary>Lines written in the room.</summary>
    [Stored] public int ActivityNum;
    [Stored] public int Stamina;
}

/// <summary>How long a text may be, both ends included.</summary>
[Stored]
public readonly partial record struct TextLimt(int Min, int Max);

public sealed partial class ChatCfg
{
    public sealed partial class LevelLimit
    {
        [Stored] public int Level;
        [Stored] public int ContactsNum;
        [Stored] public int GroupsNum;

        /// <summary>Stamina for a post in the friends circle.</summary>
        [Stored] public int BatteryRwdNum;
    }

    /// <summary>By level of the chat app.</summary>
    public sealed partial class LevelLimits : OffsetList<LevelLimit>;

    [Stored] public Str Str = new();
    [Stored] public string TimeTipFormat = "";
    [Stored] public string[] Tags = [];
    [Stored] public int TagMaxLimit;
    [Stored] public int LastChatNum;
    [Stored] public Color FixedLayerColor;

    /// <summary>The other's line, then the player's.</summary>
    [Stored, Template, AtLeast(2)] public string[] NpcDialogItems = [];

    /// <summary>Seconds between two lines of a character.</summary>
    [Stored] public float SpeakingInterval;
    [Stored] public float BaiYellDuration;
    [Stored, Sound] public string BaiYellAudio = "";

    /// <summary>The wish mission that sends the teacher for a walk.</summary>
    [Stored] public int StartBaiWalkTask;
    [Stored] public string LabelNoData = "";
    [Stored] public string LabelHasData = "";
    [Stored, Template, AtLeast(2)] public string[] DialogItems = [];
    [Stored, Sprite] public string[] EmojiBtnSps = [];

    /// <summary>More time can be bought for a room with at most so many seconds left.</summary>
    [Stored] public int BuyTimeOpenLimit;

    /// <summary>Diamonds.</summary>
    [Stored] public int BuyTimePrice;

    /// <summary>Seconds.</summary>
    [Stored] public int BuyTimeValue;

    /// <summary>Seconds.</summary>
    [Stored] public int ExitCooDownlTime;
    [Stored] public ActivityRewardInfo[] ActivityReward = [];
    [Stored] public ActivityRewardInfo HostActivityReward = new();
    [Stored] public TextLimt RoomNameLimt;
    [Stored] public TextLimt RoomDescLimt;
    [Stored] public int FriendChatRecordMax;
    [Stored] public int RoomChatRecordMax;
    [Stored] public int InviteRecordMax;

    /// <summary>Seconds.</summary>
    [Stored] public int RecentContactRefreshInterval;
    [Stored] public int CirclePageNum;
    [Stored] public int DailyBarrageTimes;
    [Stored] public int DailyCircleTimes;
    [Stored] public LevelLimits LvlLimts = new();

    /// <summary>The names of the tags whose bits are set; bits without a tag are ignored.</summary>
    public IEnumerable<string> TagNames(int bits) => Tags.Where((_, index) => (bits & 1 << index) != 0);
}
