using NetMsg.App;
using NetMsg.Card;

namespace Logics.Players;

/// <summary>
/// The player's cards, decks and duel coins, and everything else that the duel app owns. Each part is loaded on first use; after that only
/// pushes and the player's own actions change it.
/// </summary>
public sealed partial class Card() : ServerModule(ModuleEnum.Card)
{
    Dictionary<int, CardInfo>? _cards;
    List<int>?[] _cardGroup = [];
    int _duelCoin;

    /// <summary>The duel app's level, which decides rewards, skin pools and ranked matches; 1 while the app isn't installed.</summary>
    public int AppLevel => Player.Current.AppSets.GetAppByCfgId((int)AppType.Duel)?.Level ?? App.DefaultLevel;

    /// <summary>The number of deck slots; 0 until the cards are loaded.</summary>
    public int GroupNum => _cardGroup.Length;

    static DuelCfg DuelCfg => Player.Current.Cfg<DuelCfg>();

    /// <summary>Replies are booked here and not after an await, which never resumes if the player leaves the scene meanwhile.</summary>
    public override void Dispatch(IUnPackable msg, IServerCallbackable? request)
    {
        switch (msg)
        {
            case GetCardsInfoP info: OnCards(info); break;
            case GetSkinInfoP info: OnSkins(info); break;
            case PickSkinP pick: OnSkinPicked(pick); break;
            case GetStoreInfoP store: Store.OnOffers(store.RefreshTimes, store.Infos.Select(ToOffer)); break;
            case RefreshStoreP redrawn: Store.OnNewOffers(redrawn.Infos.Select(ToOffer)); break;
            case BuyCommodityP reply when request is BuyCommodityQ buy: Store.OnPurchase(buy.CfgId, (PurchaseResult)reply.Result); break;
            case UpgradeCardProgressP lesson: OnLessonReward(lesson.CardIds); break;
            case DiamondPickSkinP drawn: OnDiamondPick(drawn.Card); break;
            case NoticeNewMailableCardP notice: RefreshMailableCards(notice.Card); break;
            case PayPickSkinP paid: OnPaidPick(paid.Cards); break;
            case SignMatchP { Result: not SignMatchResult.Success }: RefundSignUp(); break;
            default: DispatchInvitation(msg); break;
        }
    }

    static StoreOffer ToOffer(CommodityInfo info) => new(info.CfgId, info.Number);

    /// <summary>The new day brings new offers and new draws.</summary>
    public override void DayRefresh()
    {
        Gate.Send(new GetStoreInfoQ());
        if (_skins is not null) Gate.Send(new GetSkinInfoQ());
    }

    void OnCards(GetCardsInfoP info)
    {
        _cards = [];
        foreach (var card in info.Cards) _cards[card.CfgId] = card;
        _cardGroup = new List<int>?[info.GroupNum];
        _duelCoin = info.Gold;
    }

    /// <summary>Changes the coins on the client only.</summary>
    public void ModifyDuelCoin(int value) => _duelCoin = Balance.Add(_duelCoin, value);

    /// <summary>Deducts the coins, or returns false and changes nothing. Await <see cref="GetDuelCoin"/> once before.</summary>
    public bool CheckDeductDuelCoin(int value)
    {
        if (_duelCoin < value) return false;
        _duelCoin -= value;
        return true;
    }

    public async CoroutineTask<int> GetDuelCoin()
    {
        await SyncCardsInfo();
        return _duelCoin;
    }

    /// <summary>Loads the cards, the coins and the number of decks, unless they are loaded.</summary>
    public async CoroutineTask SyncCardsInfo()
    {
        if (_cards is null) await Gate.SendAsync(new GetCardsInfoQ());
    }

    /// <summary>The owned cards by id: the model's own map, not a copy.</summary>
    public async CoroutineTask<Dictionary<int, CardInfo>> GetCardsAsync()
    {
        await SyncCardsInfo();
        return _cards!;
    }

    /// <summary>False for every card until the cards are loaded.</summary>
    public bool OwnsCard(int cardId) => _cards?.ContainsKey(cardId) == true;

    /// <summary>The skin that the card wears; its base skin if it isn't owned or the cards aren't loaded.</summary>
    public int GetCardSKin(int cardId) => _cards?.GetValueOrDefault(cardId)?.SkinId ?? cardId;

    /// <summary>Adds a card that the server has granted, or replaces the owned one.</summary>
    public void AddCard(CardInfo info)
    {
        _cards?[info.CfgId] = info;
        _skins?.Add(info.SkinId);
    }

    /// <summary>A second copy of a card leaves it in the skin that it wears.</summary>
    void GainCard(int cardId)
    {
        if (!OwnsCard(cardId)) AddCard(new(cardId, cardId));
    }

    /// <summary>The card ids of a deck slot: the model's own list, so copy it before editing.</summary>
    public async CoroutineTask<List<int>> GetCardGroupInfo(int index)
    {
        await SyncCardsInfo();
        if (_cardGroup[index] is { } known) return known;
        var reply = await Gate.SendAsync(new GetBrandGroupQ(index));
        return _cardGroup[index] ??= [.. reply.CardIds];
    }

    /// <summary>Keeps <paramref name="group"/> as the slot's deck at once, and completes when the server has it.</summary>
    public async CoroutineTask SetCardGroupInfo(int index, List<int> group)
    {
        _cardGroup[index] = group;
        await Gate.SendAsync(new SetBrandGroupQ(index, group));
    }
}
