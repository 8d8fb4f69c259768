namespace Kelvarin.Rules;

sealed class ShopChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (buy, pay, recharge, mails) =
            (tables.Get<BuyCfg>(), tables.Get<PayCfg>(), tables.Get<RechargeCfg>(), tables.Get<MailableCardCfgs>());
        foreach (var store in (StoreCfg[])[buy, tables.Get<DuelCfg>()]) CheckGoods(store, tables, faults);
        faults.Require(buy.PostCardNumLimit <= 3, buy, "PostCardNumLimit can be at most 3: an order shows no more");
        faults.Require(buy.OrderState.Length == 3, buy, "OrderState needs a text for each of the three states");
        CheckPools(buy.PickCardCfg.CardPools, pay, mails, buy, faults);
        foreach (int id in buy.GiftPackIds)
        {
            faults.Require(pay[id] is PayGiftCommodityCfg, buy, $"GiftPackIds: row {id} of PayCfg is no gift pack");
            faults.Require(mails.Mailables.Values.Any(mail => mail.Type == MailableCardType.GiftPack && mail.CfgId == id), buy,
                $"GiftPackIds: MailableCardCfgs has no row for gift pack {id}, which the buyer receives");
        }
        foreach (int id in recharge.PayCfgIds)
            faults.Require(pay[id] is PayRechargeCommodityCfg, recharge, $"PayCfgIds: row {id} of PayCfg is no recharge");
        foreach (string secret in (ReadOnlySpan<string>)[pay.AppId, pay.WeChatId, pay.AppKey, buy.KdiAppCode])
            faults.Require(secret == "", pay, "keys of outside services belong into the services' settings, not into content");
    }

    static void CheckGoods(StoreCfg store, ITables tables, TableProblems faults)
    {
        Goods[] pool = [.. store.GoodsPool.Skip(store.FirstGoods)];
        faults.Require(pool.Length >= store.OfferCount, store, $"GoodsPool needs {store.OfferCount} or more goods, a full page");
        foreach (var goods in pool)
        {
            string? itemName = goods.Type switch
            {
                GoodsType.Fruit => tables.Get<FoodCfgs>()[goods.ItemId]?.Name,
                GoodsType.Equipment => tables.Get<EquipCfgs>()._table.ElementAtOrDefault(goods.ItemId - 1)?.Name,
                _ => goods.Name,
            };
            faults.Require(itemName == goods.Name, goods, $"ItemId: row {goods.ItemId} isn't {goods.Name}");
        }
    }

    static void CheckPools(List<CardPool> pools, PayCfg pay, MailableCardCfgs mails, BuyCfg buy, TableProblems faults)
    {
        faults.Require(pools.Count == 2, buy.PickCardCfg, "there are exactly two CardPools, between which the player switches");
        faults.Require(buy.PickCardCfg.SkinChance is > 0 and < 100, buy.PickCardCfg, "SkinChance is a percentage from 1 to 99");
        foreach (var pool in pools)
        {
            faults.Require(pay[pool.PayCfgId] is PayPickSkinCommodityCfg pick && pick.Yuan == pool.MoneyCost, pool,
                $"row {pool.PayCfgId} of PayCfg is no card pick for {pool.MoneyCost} yuan");
            // The client doesn't learn which pool a paid pick came from.
            faults.Require(pool.RewardNum == pools[0].RewardNum, pool, "RewardNum must be the same for all pools");
            faults.Require(pool.Cards.Exists(card => card.EntityImg == pool.Card.EntityImg), pool, "Card must be one of the pool's Cards");
            foreach (var type in (MailableCardType[])[MailableCardType.Card, MailableCardType.Skin])
                faults.Require(pool.Cards.Exists(card => mails.Mailables.GetValueOrDefault(card.Id)?.Type == type), pool,
                    $"Cards needs at least one {type}, because SkinChance decides between the two");
            foreach (var card in pool.Cards)
                faults.Require(mails.Mailables.TryGetValue(card.Id, out var mail) && mail.Type != MailableCardType.GiftPack,
                    card, $"{card.Id} is no card of MailableCardCfgs");
        }
    }
}
