using Kelvarin.Data;

namespace Kelvarin.Rules;

public enum PayChannelType { WeChat, ZhiFuBao, PayUnion, QQ }

/// <summary>Something that costs real money.</summary>
public abstract partial class PayCommodityCfg
{
    [Stored] public int Id;
    [Stored] public string Name = "";
    [Stored] public string Description = "";

    /// <summary>Hundredths of a yuan.</summary>
    [Stored] public int Price;
    [Stored] public int Number;
}

public sealed partial class Emotion
{
    /// <summary>Shown as it stands on the shop's screen: an emoticon and a short line.</summary>
    [Stored] public string Expression = "";
    [Stored, Sound] public string Voice = "";
}

public abstract partial class PayRechargeCommodityCfg : PayCommodityCfg
{
    [Stored, Sprite] public string Icon = "";
    [Stored, Sprite] public string PackImg = "";
    [Stored, Sprite] public string FirstChargeIcon = "";
    [Stored, Sprite] public string FirstChargeImg = "";
    [Stored] public Emotion[] Emotions = [];
}

public sealed partial class PayGoldCommodityCfg : PayRechargeCommodityCfg;

public sealed partial class PayDiamondCommodityCfg : PayRechargeCommodityCfg;

public sealed partial class PayPickSkinCommodityCfg : PayCommodityCfg
{
    [Stored] public bool PoolId;
}

public sealed partial class PayGiftCommodityCfg : PayCommodityCfg
{
    [Stored, Sprite] public string Icon = "";
    [Stored] public string BuyDescFmt = "";
    [Stored, Sprite] public string[] Examples = [];
    [Stored] public string[] ExampleDesc = [];
    [Stored, Sprite] public string GiftPack = "";
    [Stored, Sprite] public string MailableIcon = "";
    [Stored] public int DiamondRwdNum;
    [Stored] public int CoinRwdNum;
}

public sealed partial class PayCfg : ScriptIdCfg<PayCommodityCfg>
{
    [Stored] public string PayResultFailured = "";
    [Stored] public string PayResultException = "";
    [Stored] public string PayResultCancel = "";

    /// <summary>From the settings of the machine, never from content.</summary>
    [Stored] public string AppId = "";

    /// <summary>From the settings of the machine, never from content.</summary>
    [Stored] public string WeChatId = "";

    /// <summary>From the settings of the machine, never from content.</summary>
    [Stored] public string AppKey = "";
    [Stored] public Dictionary<PayChannelType, int> ChannelTypeCode = [];
}
