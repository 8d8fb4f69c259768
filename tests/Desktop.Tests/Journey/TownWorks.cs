/*
 * Covers the parallel world's bottles, the post money and the mailed card, and the folder app that
 * the card brings. The works depend on each other: MailCards installs the app without which
 * SolveFolders does nothing, and SendBottles collects the strangers whom MakeFriends asks later.
 * Each DoNext does one step and returns false when its app is missing or nothing is due.
 */
using Kelvarin.Game;
using Kelvarin.Rules;
using Logics.Gates;
using NetMsg.App;
using NetMsg.CrazyShopping;
using NetMsg.ParallelWorld;

namespace Kelvarin.Desktop.Tests;

/// <summary>Goes through the parallel world's cycle: an egg, a bottle, a wait, and somebody else's bottle.</summary>
sealed class SendBottles(Journey journey) : DayWork(journey)
{
    protected override int TimesPerDay => 6;

    protected override bool DoNext()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.ParallelWorld) is null) return false;
        var world = Wait(Player.ParallelWorld.GetParallelWorldAsync);
        switch (world.State)
        {
            // Without enough room for eggs the guard fails and the state falls through to the
            // default, so the cycle rests until TendEggs has made room.
            case ParallelWorldState.Reward when Wait(() => Player.Hatch.HasRoomForAsync(4)):
                Wait(world.SignInAsync);
                Spend(15);
                return true;
            case ParallelWorldState.Make:
                Assert.Equal(ChangeStateResult.Success, Wait(() => world.SendDriftBottleAsync(0, "今天的云像一条睡着的龙")));
                Spend(60);
                return true;
            case ParallelWorldState.Match:
                // There may be no bottle to find, but the cycle moves on to its reward either way.
                if (Wait(world.GetDriftBottleAsync).Info is { } bottle) Journey.Strangers.Enqueue(bottle.PlayerId);
                Wait(world.ChangeToRewardAsync);
                Spend(30);
                return true;
            default:
                return false;
        }
    }
}

/// <summary>Collects post money, and mails a card as soon as there is one.</summary>
sealed class MailCards(Journey journey) : DayWork(journey)
{
    /// <summary>What the player keeps when buying a card.</summary>
    const int DiamondReserve = 200;

    protected override bool DoNext()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.Buy) is null) return false;
        return SignIn() || BuyCard() || Order();
    }

    bool SignIn()
    {
        var shop = Player.CrazyShopping;
        // The quick sign-in is used when its time has come. Otherwise an ad is watched, if one is
        // left, and false comes back if neither works.
        if (Wait(shop.QuickSignTime.Get) <= Gate.ServerTime) shop.SignQuick();
        else if (!Wait(shop.CheckAdTimes) || !Wait(shop.WatchAd)) return false;
        Spend(20);
        return true;
    }

    /// <summary>
    /// The app is installed at the end of Order, so its presence tells that a card has been mailed,
    /// and no second one is bought or sent.
    /// </summary>
    static bool HasOrdered => Player.AppSets.GetAppByCfgId((int)AppType.PrisonBreak) is not null;

    /// <summary>
    /// Gift packs are left out, so owning one neither stops BuyCard nor gets mailed by Order.
    /// </summary>
    List<NetMsg.Card.MailableCard> Cards => [.. Wait(Player.Card.GetMailableCards)
        .Where(card => Table<MailableCardCfgs>().Mailables[card.CfgId].Type != MailableCardType.GiftPack)];

    bool BuyCard()
    {
        int price = Table<BuyCfg>().PickCardCfg.DiamondCost;
        // A card is bought only when there is none to mail. At a price of 100, the player needs
        // 300 diamonds because of the reserve.
        if (HasOrdered || Cards.Count > 0 || Player.Diamond < price + DiamondReserve) return false;
        Assert.NotNull(Wait(() => Player.Card.ReqPickOnce(price)));
        Spend(20);
        return true;
    }

    bool Order()
    {
        var shop = Player.CrazyShopping;
        if (HasOrdered || Cards is not [var card, ..]) return false;
        // Tickets are preferred, and post money is checked only when there are too few of them.
        var cost = Wait(shop.Ticket.Get) >= Table<BuyCfg>().PostTicketCost ? PostCostType.Ticket : PostCostType.Gold;
        if (cost == PostCostType.Gold && Wait(shop.PostMoney.Get) < Table<BuyCfg>().PostMoneyCost) return false;
        // An order needs an address, which is added only once. The order below then uses the one
        // at index 0.
        if (Wait(shop.GetAddrInfosAsync).Count == 0)
            Wait(() => shop.AddAddressAsync(new("小灯", "13800000000", "纸灯镇长街", "七十二号")));
        Assert.Equal(MakeOrderResult.Success, Wait(() => shop.GenOrderAsync([card.CardId], 0, cost)).Result);
        Assert.Equal(InstallResult.Success, Wait(() => Player.AppSets.InstallAsync((int)AppType.PrisonBreak, null)).Result);
        Spend(90);
        return true;
    }
}

/// <summary>Solves the passwords of the app that the first mailed card brings.</summary>
sealed class SolveFolders(Journey journey) : DayWork(journey)
{
    protected override int TimesPerDay => 2;

    protected override bool DoNext()
    {
        if (Player.AppSets.GetAppByCfgId((int)AppType.PrisonBreak) is null) return false;
        // The app's own lock comes first and goes by number 0. Only after it are the folders
        // looked at.
        if (!Wait(Player.PrisonBreak.IsUnLockedAsync)) return Solve(0);
        var solved = Wait(Player.PrisonBreak.GetFolderStateAsync);
        // Solved folders are keyed by a bit, not by their id: folder 3 is found under 8. Those
        // that are unlocked from the start need no password.
        var next = Table<PrisonFolderCfgs>().Table.FirstOrDefault(folder => !folder.Unlock && !solved[1 << folder.Id]);
        return next is not null && Solve(next.Id);
    }

    bool Solve(int folder)
    {
        Spend(240);
        Player.PrisonBreak.ReqUnLock(folder);
        return true;
    }
}
