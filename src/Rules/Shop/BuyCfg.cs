using Kelvarin.Data;
using NetMsg.Player;

namespace Kelvarin.Rules;

public enum OrderState { InTransit, ManualConfirm, AutoClose }

public sealed partial class CertainlyCard
{
    [Stored] public string Name = "";
    [Stored] public string Type = "";
    [Stored, Sprite] public string BreviaryImg = "";
    [Stored, Sprite] public string EntityImg = "";
}

public sealed partial class PoolCard
{
    [Stored] public int Id;
    [Stored, Sprite] public string EntityImg = "";
    [Stored] public string Desc = "";
}

public sealed partial class CardPool
{
    [Stored] public int Id;
    [Stored, Sprite] public string Bkg = "";
    [Stored] public int PayCfgId;
    [Stored] public string FirstPickDesc = "";
    [Stored] public string PickTimes = "";
    [Stored] public string RewardFmt = "";

    /// <summary>Stamps that come with a draw.</summary>
    [Stored] public int RewardNum;
    [Stored] public int MoneyCost;
    [Stored] public CertainlyCard Card = new();
    [Stored] public List<PoolCard> Cards = [];

    /// <summary>The one of <see cref="Cards"/> that <see cref="Card"/> promises.</summary>
    public PoolCard CertainCard => Cards.Find(card => card.EntityImg == Card.EntityImg)!;
}

public sealed partial class PickCardCfg
{
    [Stored, Sound] public string AnimAudio = "";
    [Stored] public int DiamondCost;
    [Stored] public string DiaCostHintFmt = "";
    [Stored] public string DiamondLessHint = "";
    [Stored] public string PickOnceTitle = "";
    [Stored] public string PickOnceDesc = "";
    [Stored] public string PickMoreTitle = "";
    [Stored] public string PickMoreDesc = "";

    /// <summary>Of a hundred drawn cards, how many are skins. It doesn't depend on how many cards a pool has.</summary>
    [Stored] public int SkinChance;
    [Stored] public List<CardPool> CardPools = [];

    /// <summary>Whether a pool promises this row of <see cref="MailableCardCfgs"/>.</summary>
    public bool IsPromised(int mailableId) => CardPools.Exists(pool => pool.CertainCard.Id == mailableId);
}

/// <summary>The shop: adverts and sign-in, mailing cards, goods, gift packs, orders.</summary>
public sealed partial class BuyCfg : StoreCfg
{
    public override int OfferCount => 9;
    public override int RedrawCost => StoreRefreshCost;

    /// <summary>Row 0 stands for "no offer".</summary>
    public override int FirstGoods => 1;

    [Stored] public int AdBatteryRwdNum;
    [Stored] public int AdBatteryTimes;

    /// <summary>What an advert for stamina gives.</summary>
    public CompoundReward AdBatteryReward => new(RewardType.Stamina, [], AdBatteryRwdNum);
    [Stored] public string PostExplainContent = "";
    [Stored] public string ConfirmRecieveTip = "";
    [Stored] public string PostCardDesc = "";

    /// <summary>Seconds.</summary>
    [Stored] public int QuickSignCoolDown;
    [Stored] public int QuickSignRwdNum;
    [Stored] public int AdSignTimesPerCoolDown;

    /// <summary>Seconds.</summary>
    [Stored] public int AdSignCoolDown;
    [Stored] public int AdSignRwdNum;

    public Cooldown QuickSignWait => new(QuickSignCoolDown);
    public Cooldown AdSignWait => new(AdSignCoolDown);

    [Stored] public int PostCardNumLimit;
    [Stored] public int AddressNumLimit;
    [Stored] public int PostMoneyCost;
    [Stored] public int PostTicketCost;
    [Stored] public string PostSelectNone = "";

    /// <summary>Where cards come from, for a player without any.</summary>
    [Stored] public string PostNoCards = "";
    [Stored] public string PostSelectOutLimit = "";
    [Stored] public string PostNonChanel = "";
    [Stored] public string PostNonAddr = "";
    [Stored, Slots(1)] public string PostAddressFull = "";
    [Stored] public string PostMoneyNotEnough = "";
    [Stored] public string PostTicketNotEnough = "";
    [Stored] public string EditAddrNotice = "";
    [Stored] public string SpecTips = "";

    /// <inheritdoc cref="StoreCfg.RedrawCost"/>
    [Stored] public int StoreRefreshCost;
    [Stored] public string BuyGiftTimeLimit = "";
    [Stored] public int[] GiftPackIds = [];
    [Stored] public string GiftPriceFmt = "";
    [Stored] public string GiftHintFmt = "";
    [Stored] public string GiftBottomDesc = "";
    [Stored] public string GiftNoMoreHint = "";
    [Stored] public string GiftAnimPanelFmt = "";
    [Stored] public string GiftAnimPanelHint = "";
    [Stored, Slots(2)] public string RechargeAnimPanelFmt = "";
    [Stored] public PickCardCfg PickCardCfg = new();

    /// <summary>By state of an order.</summary>
    [Stored] public string[] OrderState = [];
    [Stored] public string PostCountFmt = "";
    [Stored] public string PostIdFmt = "";
    [Stored] public string PostInfoFmt = "";
    [Stored] public string OrderIdFmt = "";
    [Stored] public string RecieveAddrFmt = "";
    [Stored] public string PostExplainTitle = "";
    [Stored] public string ConfirmRecieveTitle = "";
    [Stored] public string OrderInfoTitle = "";
    [Stored] public string ConfirmOrderTitle = "";
    [Stored] public string GenOrderTitle = "";
    [Stored] public string SpecTipsTitle = "";
    [Stored] public string RewardTitle = "";
    [Stored, Slots(2)] public string CoolTimeFmt = "";
    [Stored] public string SignRewardFmt = "";
    [Stored] public string PostMoneyFmt = "";
    [Stored] public string PostTicketFmt = "";
    [Stored, Slots(2)] public string PageNumFmt = "";
    [Stored, Slots(4)] public string AddrInfoFmt = "";
    [Stored] public string PostCostFmt = "";
    [Stored] public string TicketCostFmt = "";
    [Stored] public string ChanelMoneyFmt = "";
    [Stored] public string ChanelTicketFmt = "";
    [Stored] public string RecordsDragHint = "";
    [Stored] public string AutoCloseFmt = "";
    [Stored] public int AdInitPreTime;
    [Stored] public string AdInitingHint = "";
    [Stored] public string OrderCloseTip = "";
    [Stored] public int OrderAutoCloseDays;

    /// <summary>Always empty: the courier's address and code come from the services' settings.</summary>
    [Stored] public string KdiAppCode = "";

    /// <inheritdoc cref="KdiAppCode"/>
    [Stored] public string KdiUrl = "";

    /// <summary>The courier that is asked.</summary>
    [Stored] public string KdiType = "";

    /// <summary>Seconds before the same parcel is asked for again.</summary>
    [Stored] public float BsetQueryInterval;

    /// <summary>When an order closes by itself, in seconds like the time of its creation.</summary>
    public int GetCloseTime(int creationTime) => creationTime + OrderAutoCloseDays * 86400;
}
