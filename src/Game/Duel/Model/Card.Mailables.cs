using NetMsg.Card;

namespace Logics.Players;

// The cards that can be sent by post, and the shop's card pools.
partial class Card
{
    List<MailableCard>? _mailableCards;
    int _pickCost;

    /// <summary>The card pool that is selected in the shop: 0 or 1.</summary>
    public int CurrentPoolIndex { get; private set; }

    public void SwitchPool() => CurrentPoolIndex = CurrentPoolIndex == 0 ? 1 : 0;

    /// <summary>The model's own list.</summary>
    public async CoroutineTask<List<MailableCard>> GetMailableCards()
    {
        if (_mailableCards is not null) return _mailableCards;
        var reply = await Gate.SendAsync(new GetMailableCardsQ());
        return _mailableCards ??= reply.Cards;
    }

    /// <summary>Drops the cards of an order that the server has accepted.</summary>
    public void RemoveMailableCards(List<long> cards) => _mailableCards?.RemoveAll(card => cards.Contains(card.CardId));

    /// <summary>Gives the card up for <paramref name="rwdNum"/> diamonds; does nothing if it is gone already.</summary>
    public void ResolveMailableCard(long cardId, int rwdNum)
    {
        if (_mailableCards?.RemoveAll(card => card.CardId == cardId) is not > 0) return;
        Player.Current.ModifyDiamond(rwdNum);
        Gate.Send(new ResolveMailableCardQ(cardId));
    }

    /// <summary>Takes in a new card: what it shows joins the collection, and <see cref="GetMailableCardEvent"/> is raised.</summary>
    public void RefreshMailableCards(MailableCard mailCard)
    {
        var cfg = Player.Current.Cfg<MailableCardCfgs>().Mailables[mailCard.CfgId];
        switch (cfg.Type)
        {
            case MailableCardType.Card: GainCard(cfg.CfgId); break;
            case MailableCardType.Skin: AddSkin(cfg.CfgId); break;
            case MailableCardType.GiftPack: Player.Current.CrazyShopping.NoticeNewGiftPack(); break;
        }
        Notifier.Dispatch(new GetMailableCardEvent(mailCard.CfgId));
        _mailableCards?.Add(mailCard);
    }

    /// <summary>Draws one card for diamonds. Returns null, and costs nothing, if the server refuses.</summary>
    public async CoroutineTask<MailableCard?> ReqPickOnce(int diamondCost)
    {
        // The drawn card is taken in only while the list is loaded, and a list loaded later would hold it already.
        await GetMailableCards();
        _pickCost = diamondCost;
        var reply = await Gate.SendAsync(new DiamondPickSkinQ());
        return reply.Card.CfgId == 0 ? null : reply.Card;
    }

    void OnDiamondPick(MailableCard card)
    {
        if (card.CfgId == 0) return;
        RefreshMailableCards(card);
        Player.Current.ModifyDiamond(-_pickCost);
    }

    void OnPaidPick(List<MailableCard> cards)
    {
        var player = Player.Current;
        player.CrazyShopping.Ticket.Modify(player.Cfg<BuyCfg>().PickCardCfg.CardPools[CurrentPoolIndex].RewardNum);
        if (_mailableCards is not null) cards.ForEach(RefreshMailableCards);
    }
}
