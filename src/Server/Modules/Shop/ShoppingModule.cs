using NetMsg.CrazyShopping;

namespace Kelvarin.Server;

sealed partial class PostPurse
{
    [Stored] public int Money;
    [Stored] public int Tickets;
}

sealed class ShoppingModule : Module
{
    public GetPostInfoP GetPurse(Player player, GetPostInfoQ _) => new(player.Get<PostPurse>().Money, player.Get<PostPurse>().Tickets, 0, 0, 0, 0);

    public override bool Grant(Player player, CompoundReward reward)
    {
        switch (reward.Type)
        {
            case RewardType.Postage: player.Get<PostPurse>().Money += reward.Amount; return true;
            case RewardType.Ticket: player.Get<PostPurse>().Tickets += reward.Amount; return true;
            default: return false;
        }
    }
}
