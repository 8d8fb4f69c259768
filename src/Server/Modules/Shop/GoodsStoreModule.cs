using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

/// <summary>What a store offers to one player today.</summary>
abstract partial class DailyOffers
{
    [Stored] public List<StoreOffer> Offers = [];
    [Stored] public int RefreshesLeft;
}

/// <summary>A store that offers each player some goods of its table every day. The subclass handles its messages.</summary>
abstract class GoodsStoreModule<TOffers> : Module where TOffers : DailyOffers, new()
{
    protected abstract StoreCfg Cfg { get; }

    /// <summary>How many of these goods a new offer holds.</summary>
    protected abstract int StockOf(Player player, Goods goods);

    public override void OnFirstLogin(Player player) => OnNewDay(player);

    public override void OnNewDay(Player player)
    {
        player.Get<TOffers>().RefreshesLeft = Cfg.DailyRefreshes;
        DrawOffers(player);
    }

    void DrawOffers(Player player) =>
        player.Get<TOffers>().Offers = StoreOffers.Draw(World.Random, Cfg, goods => StockOf(player, goods));

    /// <summary>Draws new offers for diamonds. Returns false, and costs nothing, if the player can't.</summary>
    protected bool TryRedraw(Player player)
    {
        var store = player.Get<TOffers>();
        if (store.RefreshesLeft <= 0 || player.Role.Diamond < Cfg.RedrawCost) return false;
        store.RefreshesLeft--;
        player.Role.Diamond -= Cfg.RedrawCost;
        DrawOffers(player);
        return true;
    }

    /// <summary>Sells one of these goods. What the player can't take in whole counts as not for sale.</summary>
    protected BuyCommodityResult Sell(Player player, int goodsIndex)
    {
        var offers = player.Get<TOffers>().Offers;
        if (!offers.HasInStock(goodsIndex)) return BuyCommodityResult.NoMore;
        var goods = Cfg.GoodsPool[goodsIndex];
        if (!World.Module<PlayerModule>().HasRoomFor(player, goods.ToReward())) return BuyCommodityResult.NoMore;
        if (!TryPay(player, goods)) return BuyCommodityResult.NoMoney;

        offers.TakeOne(goodsIndex);
        World.Grant(player, goods.ToReward());
        return BuyCommodityResult.Success;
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

    /// <summary>Replaces the offer in a slot, for the console.</summary>
    protected void Put(Player player, int slot, int goodsIndex, int stock)
    {
        if (goodsIndex < Cfg.FirstGoods || goodsIndex >= Cfg.GoodsPool.Length) throw new ArgumentOutOfRangeException(nameof(goodsIndex));
        player.Get<TOffers>().Offers.Put(slot, new(goodsIndex, stock));
    }
}
