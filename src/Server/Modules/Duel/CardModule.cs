using NetMsg.Card;

namespace Kelvarin.Server;

[StoredName("PlayerCards", Aliases = ["Duelist"])]
sealed partial class PlayerCards
{
    [Stored] public int Coins;
}

sealed class CardModule : Module
{
    const int Decks = 3;

    public GetCardsInfoP GetAll(Player player, GetCardsInfoQ _) => new(player.Get<PlayerCards>().Coins, [], Decks);

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.DuelGold) return false;
        var cards = player.Get<PlayerCards>();
        cards.Coins = Balance.Add(cards.Coins, reward.Amount);
        return true;
    }
}
