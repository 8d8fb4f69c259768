using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

sealed partial class PlayerStore
{
    [Stored] public List<StoreOffer> Offers = [];
    [Stored] public int RefreshesLeft;

    /// <summary>How many of each gift pack were bought today, by its row of <see cref="PayCfg"/>.</summary>
    [Stored] public Dictionary<int, int> PacksBought = [];
}

/// <summary>The shop's goods of the day and its gift packs.</summary>
sealed class StoreModule : Module
{
    BuyCfg Cfg => Table<BuyCfg>();

    public override void OnFirstLogin(Player player) => OnNewDay(player);

    public override void OnNewDay(Player player)
    {
        var store = player.Get<PlayerStore>();
        store.RefreshesLeft = Cfg.DailyRefreshes;
        store.PacksBought.Clear();
        DrawOffers(player);
    }

    /// <summary>Row 0 of the pool stands for no offer.</summary>
    void DrawOffers(Player player) =>
        player.Get<PlayerStore>().Offers = StoreOffers.Draw(World.Random, Cfg.GoodsPool, BuyCfg.StoreSlots, goods => goods.Stock, first: 1);

    static List<CommodityInfo> Offers(Player player) =>
        player.Get<PlayerStore>().Offers.ConvertAll(offer => new CommodityInfo(offer.GoodsIndex, offer.Stock));

    public GetStoreInfoP GetOffers(Player player, GetStoreInfoQ _) => new(player.Get<PlayerStore>().RefreshesLeft, Offers(player));

    /// <summary>An empty list is a refusal.</summary>
    public RefreshStoreP Refresh(Player player, RefreshStoreQ _)
    {
        var store = player.Get<PlayerStore>();
        if (store.RefreshesLeft <= 0 || player.Role.Diamond < Cfg.StoreRefreshCost) return new([]);
        store.RefreshesLeft--;
        player.Role.Diamond -= Cfg.StoreRefreshCost;
        DrawOffers(player);
        return new(Offers(player));
    }

    public BuyCommodityP Buy(Player player, BuyCommodityQ request)
    {
        var offers = player.Get<PlayerStore>().Offers;
        int slot = offers.FindInStock(request.CfgId);
        if (slot < 0) return new(BuyCommodityResult.NoMore);
        var goods = Cfg.GoodsPool[request.CfgId];
        if (!TryPay(player, goods)) return new(BuyCommodityResult.NoMoney);

        offers.TakeOne(slot);
        World.Grant(player, goods.ToReward());
        return new(BuyCommodityResult.Success);
    }

    static bool TryPay(Player player, Goods goods)
    {
        var (role, cards) = (player.Role, player.Get<PlayerCards>());
        switch (goods.MoneyType)
        {
            case MoneyType.Gold when role.Gold >= goods.Price: role.Gold -= goods.Price; return true;
            case MoneyType.Diamond when role.Diamond >= goods.Price: role.Diamond -= goods.Price; return true;
            case MoneyType.DuelCoin when cards.Coins >= goods.Price: cards.Coins -= goods.Price; return true;
            default: return false;
        }
    }

    PayGiftCommodityCfg PackOf(int giftId) => (PayGiftCommodityCfg)Table<PayCfg>()[giftId]!;

    int PacksLeft(Player player, int giftId) =>
        Math.Max(0, PackOf(giftId).DailyStock - player.Get<PlayerStore>().PacksBought.GetValueOrDefault(giftId));

    public GetGiftPackageInfoP GetPacks(Player player, GetGiftPackageInfoQ _) =>
        new([.. Cfg.GiftPackIds.Select(id => new GiftPackageInfo(id, PacksLeft(player, id)))]);

    /// <summary>Gives what is in the pack, and the pack itself as a post card.</summary>
    public BuyGiftPackageP BuyPack(Player player, BuyGiftPackageQ request)
    {
        if (!Cfg.GiftPackIds.Contains(request.GiftId) || PacksLeft(player, request.GiftId) == 0) return new(BuyGiftPackageResult.NoMore);
        var bought = player.Get<PlayerStore>().PacksBought;
        bought[request.GiftId] = bought.GetValueOrDefault(request.GiftId) + 1;

        var pack = PackOf(request.GiftId);
        World.Grant(player, new(RewardType.Diamond, [], pack.DiamondRwdNum));
        World.Grant(player, new(RewardType.Gold, [], pack.CoinRwdNum));
        World.Grant(player, new(RewardType.MailableCard, [Table<MailableCardCfgs>().IdOfGiftPack(request.GiftId)], 1));
        return new(BuyGiftPackageResult.Success);
    }

    [Command("puts a row of the shop's goods, counted from 1, into a slot from 0 to 8")]
    public void Goods(Player player, int slot, int goodsIndex, int stock)
    {
        if (goodsIndex < 1 || goodsIndex >= Cfg.GoodsPool.Length) throw new ArgumentOutOfRangeException(nameof(goodsIndex));
        player.Get<PlayerStore>().Offers.Put(slot, new(goodsIndex, stock));
        player.Push(GetOffers(player, new()));
    }
}
