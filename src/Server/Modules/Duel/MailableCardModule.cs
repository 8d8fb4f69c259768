using NetMsg.Card;

namespace Kelvarin.Server;

sealed partial class PlayerMailableCards
{
    /// <summary>The key into <see cref="MailableCardCfgs.Mailables"/> of each card, by the card's own id.</summary>
    [Stored] public Dictionary<long, int> Cards = [];
    [Stored] public long LastId;
}

/// <summary>The cards that can be sent by post. Gaining one also adds the card or skin that it shows to the collection, for good.</summary>
sealed class MailableCardModule : Module
{
    public GetMailableCardsP GetAll(Player player, GetMailableCardsQ _) =>
        new([.. player.Get<PlayerMailableCards>().Cards.Select(card => new MailableCard(card.Key, card.Value))]);

    /// <summary>Gives a card without telling the client; granting a <see cref="RewardType.MailableCard"/> also pushes it.</summary>
    public MailableCard Add(Player player, int mailableId)
    {
        var cfg = Table<MailableCardCfgs>().Mailables[mailableId];
        if (cfg.Type == MailableCardType.Card) player.Get<PlayerCards>().AddCard(Table<CardCfgs>()[cfg.CfgId]!);
        else if (cfg.Type == MailableCardType.Skin) SkinModule.Add(player, cfg.CfgId);
        // A gift pack comes with its postage.
        else World.Grant(player, new(RewardType.Ticket, [], 1));

        var mailables = player.Get<PlayerMailableCards>();
        mailables.Cards[++mailables.LastId] = mailableId;
        return new(mailables.LastId, mailableId);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.MailableCard) return false;
        if (reward.Args is not [var id, ..] || !Table<MailableCardCfgs>().Mailables.ContainsKey(id)) return true;
        for (int i = 0; i < reward.Amount; i++) player.Push(new NoticeNewMailableCardP(Add(player, id)));
        return true;
    }

    /// <summary>Draws from all of the shop's pools, because the request names none. A card with id 0 is a refusal.</summary>
    public DiamondPickSkinP Draw(Player player, DiamondPickSkinQ _)
    {
        var cfg = Table<BuyCfg>().PickCardCfg;
        if (player.Role.Diamond < cfg.DiamondCost) return new(new(0, 0));
        player.Role.Diamond -= cfg.DiamondCost;
        return new(Add(player, DrawFrom(cfg.CardPools.SelectMany(pool => pool.Cards)).Id));
    }

    /// <summary>First decides whether it is a skin: the pools have so few that a plain draw would seldom give one.</summary>
    public PoolCard DrawFrom(IEnumerable<PoolCard> cards)
    {
        var wanted = World.Random.Next(100) < Table<BuyCfg>().PickCardCfg.SkinChance ? MailableCardType.Skin : MailableCardType.Card;
        var mailables = Table<MailableCardCfgs>().Mailables;
        PoolCard[] drawn = [.. cards.Where(card => mailables[card.Id].Type == wanted)];
        return drawn[World.Random.Next(drawn.Length)];
    }

    public void Dismantle(Player player, ResolveMailableCardQ request)
    {
        if (!player.Get<PlayerMailableCards>().Cards.Remove(request.CardId, out int mailableId)) return;
        var cfgs = Table<MailableCardCfgs>();
        bool isPack = cfgs.Mailables[mailableId].Type == MailableCardType.GiftPack;
        World.Grant(player, new(RewardType.Diamond, [], isPack ? cfgs.PackResolveRwd : cfgs.CardResolveRwd));
    }
}
