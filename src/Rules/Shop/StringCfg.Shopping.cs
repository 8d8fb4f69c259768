/*
 * Adds the texts of buying, posting cards and watching ads to StringCfg, a partial class that
 * other features extend with their own texts. Where a text contains {0}, an edit must keep that
 * slot, or the number no longer shows.
 */
using Kelvarin.Data;

namespace Kelvarin.Rules;

public sealed partial class StringCfg
{
    /// <summary>
    /// The spaces between the characters are part of the text, as in BuyTitleStore and
    /// BuyTitleRecharge.
    /// </summary>
    [Stored] public string BuyMain = "败    家";
    [Stored] public string BuyTitleRecords = "订单记录";
    [Stored] public string BuyTitlePostCard = "邮寄卡牌";
    [Stored] public string BuyTitleConfirmOrder = "确认订单";
    [Stored] public string BuyTitleEditAddr = "编辑地址";
    [Stored] public string BuyTitleStore = "商  店";
    [Stored] public string BuyTitlePayTest = "内测活动";
    [Stored] public string BuyTitlePickCard = "抽实体卡";
    [Stored] public string BuyTitleRecharge = "充  值";
    [Stored] public string FirstChargeDescFmt = "首充{0}送实体皮肤卡：";
    [Stored] public string PayFailedHint = "支付已取消";
    [Stored] public string NoExpressData = "快递正在准备中";
    [Stored] public string PostNeedAddr = "请填写地址";
    [Stored] public string AdNotReady = "";
    [Stored] public string AdSignNoTimes = "";
    [Stored] public string AdBatteryTimesFmt = "剩余次数：{0}次";
    [Stored] public string AdBatteryNoTimes = "";
    /// <summary>
    /// {0} is the number of diamonds gained for breaking up the card.
    /// </summary>
    [Stored] public string ResolveMailCardFmt = "是否分解此卡获得{0}钻石?";
}
