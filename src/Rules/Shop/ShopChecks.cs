namespace Kelvarin.Rules;

sealed class ShopChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (buy, pay, recharge, mails) =
            (tables.Get<BuyCfg>(), tables.Get<PayCfg>(), tables.Get<RechargeCfg>(), tables.Get<MailableCardCfgs>());
        faults.Require(buy.GoodsPool.Length > 9, buy, "GoodsPool needs the empty offer and 9 or more goods, a full page of the store");
        faults.Require(buy.PostCardNumLimit <= 3, buy, "PostCardNumLimit can be at most 3: an order shows no more");
        faults.Require(buy.OrderState.Length == 3, buy, "OrderState needs a text for each of the three states");
        faults.Require(buy.PickCardCfg.CardPools.Count == 2, buy.PickCardCfg,
            "there are exactly two CardPools, between which the player switches");
        foreach (var pool in buy.PickCardCfg.CardPools)
        {
            faults.Require(pay[pool.PayCfgId] is PayPickSkinCommodityCfg, pool, $"row {pool.PayCfgId} of PayCfg is no card pick");
            foreach (var card in pool.Cards)
                faults.Require(mails.Mailables.TryGetValue(card.Id, out var mail) && mail.Type != MailableCardType.GiftPack,
                    card, $"{card.Id} is no card of MailableCardCfgs");
        }
        foreach (int id in buy.GiftPackIds)
            faults.Require(pay[id] is PayGiftCommodityCfg, buy, $"GiftPackIds: row {id} of PayCfg is no gift pack");
        foreach (int id in recharge.PayCfgIds)
            faults.Require(pay[id] is PayRechargeCommodityCfg, recharge, $"PayCfgIds: row {id} of PayCfg is no recharge");
        foreach (string secret in (ReadOnlySpan<string>)[pay.AppId, pay.WeChatId, pay.AppKey, buy.KdiAppCode])
            faults.Require(secret == "", pay, "keys of outside services belong into the settings of a machine, not into content");
    }
}
