using NetMsg.Card;

namespace Logics.Players;

// The duel store.
partial class Card
{
    public GoodsStore Store { get; } = new(() => DuelCfg,
        async () => await Gate.SendAsync(new GetStoreInfoQ()),
        async () => await Gate.SendAsync(new RefreshStoreQ()),
        async goods => (PurchaseResult)(await Gate.SendAsync(new BuyCommodityQ(goods))).Result);
}
