using Kelvarin.Data;
using NetMsg.Player;
using NetMsg.Setting;

namespace Kelvarin.Rules;

public enum HeadGainType { Init, Buy, Gift }

public enum SystemSettingsType { SystemBar, Music, Sound }

public partial class BaseHeadCfg
{
    [Stored] public HeadGainType GainType;
    [Stored] public int HeadId;
}

public sealed partial class BuyHeadCfg : BaseHeadCfg
{
    [Stored] public MoneyType MoneyType;
    [Stored] public int Price;
}

public sealed partial class FrameCfg
{
    [Stored] public int FrameId;
    [Stored] public AchievementType RequireAchiType;
    [Stored] public int RequireAchiTimes;
    [Stored] public RewardBase? ExtraReward;
}

[Stored]
public readonly partial record struct MailRwdDesc(string Name, [property: Sprite] string Icon);

public sealed partial class SystemSettingsCfg
{
    [Stored] public SystemSettingsType Type;
    [Stored] public string Name = "";
    [Stored, Sprite] public string ImageDesc = "";
    [Stored] public string TxtDesc = "";
}

/// <summary>The settings app: heads, frames, mail, system settings, the player's name.</summary>
public sealed partial class SetCfg
{
    [Stored] public string PriceFmt = "";
    [Stored, AtLeast(2)] public string[] ChangeBtnDescs = [];
    [Stored] public BaseHeadCfg[] UsableHeads = [];
    [Stored, Slots(2)] public string FrameDescFmt = "";

    /// <summary>Indexed by the frame's id.</summary>
    [Stored, AtLeast(1)] public FrameCfg[] UsableFrames = [];

    /// <summary>Mails are dropped after so many days.</summary>
    [Stored] public int RemainDays;
    [Stored] public string LeftTimeFmt = "";
    [Stored, AtLeast(2)] public string[] MailPickUpDescs = [];
    [Stored] public MailRwdDesc MultiRwd;
    [Stored] public Dictionary<RewardType, MailRwdDesc> MailRwdDescs = [];
    [Stored, AtLeast(3)] public SystemSettingsCfg[] SystemSettings = [];
    [Stored] public string ChangeNameTitle = "";

    /// <summary>Diamonds.</summary>
    [Stored] public int ChangeNameCost;
    [Stored] public string ChangeNameDescFmt = "";
    [Stored] public string ChangeNameSuccess = "";
}
