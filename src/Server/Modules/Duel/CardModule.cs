using NetMsg.Card;

namespace Kelvarin.Server;

sealed partial class Duelist
{
    [Stored] public int Coins;
}

sealed class CardModule : Module
{
    const int Decks = 3;

    public GetCardsInfoP GetAll(Player player, GetCardsInfoQ _) => new(player.Get<Duelist>().Coins, [], Decks);

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.DuelGold) return false;
        player.Get<Duelist>().Coins += reward.Amount;
        return true;
    }
}
