using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

[StoredName("PlayerShopping", Aliases = ["PostPurse"])]
sealed partial class PlayerShopping
{
    [Stored] public int Money;
    [Stored] public int Tickets;
}

sealed class ShoppingModule : Module
{
    public GetPostInfoP GetPostInfo(Player player, GetPostInfoQ _) =>
        new(player.Get<PlayerShopping>().Money, player.Get<PlayerShopping>().Tickets, 0, 0, 0, 0);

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
}
