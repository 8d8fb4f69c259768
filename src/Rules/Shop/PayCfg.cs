using Kelvarin.Data;
using NetMsg.Player;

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

    /// <summary>The price as the player reads it.</summary>
    public decimal Yuan => Price / 100m;
}

public sealed partial class Emotion
{
    /// <summary>Shown as it stands on the shop's screen: an emoticon and a short line.</summary>
    [Stored] public string Expression = "";
    [Stored, Sound] public string Voice = "";
}

public abstract partial class PayRechargeCommodityCfg : PayCommodityCfg
{
    protected abstract RewardType Currency { get; }

    [Stored, Sprite] public string Icon = "";
    [Stored, Sprite] public string PackImg = "";
    [Stored, Sprite] public string FirstChargeIcon = "";
    [Stored, Sprite] public string FirstChargeImg = "";
    [Stored] public Emotion[] Emotions = [];

    /// <summary>What each purchase credits.</summary>
    public CompoundReward ToReward() => new(Currency, [], Number);
}

public sealed partial class PayGoldCommodityCfg : PayRechargeCommodityCfg
{
    protected override RewardType Currency => RewardType.Gold;
}

public sealed partial class PayDiamondCommodityCfg : PayRechargeCommodityCfg
{
    protected override RewardType Currency => RewardType.Diamond;
}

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

    /// <summary>How many a player can buy on one day.</summary>
    [Stored] public int DailyStock;
}

public sealed partial class PayCfg : ScriptIdCfg<PayCommodityCfg>
{
    [Stored] public string PayResultFailured = "";
    [Stored] public string PayResultException = "";
    [Stored] public string PayResultCancel = "";

    /// <summary>Always empty: the merchant's identity and key come from the services' settings.</summary>
    [Stored] public string AppId = "";

    /// <inheritdoc cref="AppId"/>
    [Stored] public string WeChatId = "";

    /// <inheritdoc cref="AppId"/>
    [Stored] public string AppKey = "";
    [Stored] public Dictionary<PayChannelType, int> ChannelTypeCode = [];
}
