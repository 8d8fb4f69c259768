/*
 * Keeps each player's post money and tickets in PlayerShopping, together with the waits and
 * counters that limit how fast they can be earned. Grant adds Postage and Ticket rewards to these
 * balances, while SignIn and WatchAdvert add post money directly. An advert round runs from
 * StartAdverts, which fills AdTimes, through WatchAdvert, which uses it up and then starts the
 * wait.
 */
using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

/// <summary>The shop's post money and tickets, and the rewards for signing in and watching adverts.</summary>
sealed class ShoppingModule : Module
{
    BuyCfg Cfg => Table<BuyCfg>();

    /// <summary>Gives the price of one mailing.</summary>
    public override void OnFirstLogin(Player player) => World.Grant(player, new(RewardType.Postage, [], Cfg.PostMoneyCost));

    public override void LimitWaits(Player player)
    {
        var shop = player.Get<PlayerShopping>();
        // The single | calls Limit for both waits; with || a change to the first would leave the
        // second unlimited.
        if (Cfg.QuickSignWait.Limit(ref shop.SignTime, World.Now) | Cfg.AdSignWait.Limit(ref shop.AdSignTime, World.Now))
            player.Push(GetPostInfo(player, new()));
    }

    public override void OnNewDay(Player player) => player.Get<PlayerShopping>().StaminaAdsWatched = 0;

    public override bool Grant(Player player, CompoundReward reward)
    {
        var shop = player.Get<PlayerShopping>();
        switch (reward.Type)
        {
            case RewardType.Postage: shop.Money = Balance.Add(shop.Money, reward.Amount); return true;
            case RewardType.Ticket: shop.Tickets = Balance.Add(shop.Tickets, reward.Amount); return true;
            default: return false;
        }
    }

    public GetPostInfoP GetPostInfo(Player player, GetPostInfoQ _)
    {
        var shop = player.Get<PlayerShopping>();
        // The limit comes from the table and the count from storage, so a limit lowered from 5 to
        // 3 after 4 adverts gives 0, not -1.
        int staminaAds = Math.Max(0, Cfg.AdBatteryTimes - shop.StaminaAdsWatched);
        return new(shop.Money, shop.Tickets, shop.SignTime, shop.AdSignTime, shop.AdTimes, staminaAds);
    }

    public void SignIn(Player player, SignQ _)
    {
        var shop = player.Get<PlayerShopping>();
        if (!Cooldown.IsOver(shop.SignTime, World.Now)) return;
        shop.SignTime = Cfg.QuickSignWait.Begin(World.Now);
        shop.Money = Balance.Add(shop.Money, Cfg.QuickSignRwdNum);
    }

    /// <summary>Starts the next round of adverts.</summary>
    public void StartAdverts(Player player, AdSignQ _)
    {
        var shop = player.Get<PlayerShopping>();
        if (shop.AdTimes == 0 && Cooldown.IsOver(shop.AdSignTime, World.Now)) shop.AdTimes = Cfg.AdSignTimesPerCoolDown;
    }

    public void WatchAdvert(Player player, WatchAdQ _)
    {
        var shop = player.Get<PlayerShopping>();
        if (shop.AdTimes == 0) return;
        // Only the last advert starts the wait: in a round of 3, AdTimes goes 2, 1, 0 and
        // AdSignTime is set at 0. Until then StartAdverts can't refill the round.
        if (--shop.AdTimes == 0) shop.AdSignTime = Cfg.AdSignWait.Begin(World.Now);
        shop.Money = Balance.Add(shop.Money, Cfg.AdSignRwdNum);
    }

    public void WatchAdvertForStamina(Player player, WatchAdStaminaQ _)
    {
        var shop = player.Get<PlayerShopping>();
        // Without room for the reward the request is ignored before the count rises, so the player
        // doesn't use up an advert for nothing.
        if (shop.StaminaAdsWatched >= Cfg.AdBatteryTimes || !World.Module<PlayerModule>().HasRoomFor(player, Cfg.AdBatteryReward)) return;
        shop.StaminaAdsWatched++;
        World.Grant(player, Cfg.AdBatteryReward);
    }

    [Command("sets the post money; an online player sees it after the next login")]
    public void PostMoney(Player player, int amount) => player.Get<PlayerShopping>().Money = amount;
}
