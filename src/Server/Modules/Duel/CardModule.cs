using NetMsg.App;
using NetMsg.Card;
using Script.UI.CardBattle.Agents;

namespace Kelvarin.Server;

/// <summary>Cards, decks, duel coins and the progress through the lessons.</summary>
sealed class CardModule : Module
{
    /// <summary>The duel app's level; 1 while it isn't installed.</summary>
    public static int AppLevel(Player player) => player.Get<PlayerApps>().LimitLevelOf(AppType.Duel);

    public GetCardsInfoP GetAll(Player player, GetCardsInfoQ _)
    {
        var owned = player.Get<PlayerCards>();
        return new(owned.Coins, [.. owned.Cards.Select(card => new CardInfo(card.Key, card.Value))], Table<DuelCfg>().DeckNames.Length);
    }

    public GetBrandGroupP GetDeck(Player player, GetBrandGroupQ request) =>
        new([.. player.Get<PlayerCards>().Decks.GetValueOrDefault(request.Index, [])]);

    /// <summary>The reply has no result: a deck that isn't allowed leaves the slot as it was.</summary>
    public SetBrandGroupP SetDeck(Player player, SetBrandGroupQ request)
    {
        bool isSlot = request.Index >= 0 && request.Index < Table<DuelCfg>().DeckNames.Length;
        if (isSlot && IsAllowedDeck(player, request.CardIds, Rules.MatchType.Sport))
            player.Get<PlayerCards>().Decks[request.Index] = [.. request.CardIds];
        return new();
    }

    /// <summary>Whether the player owns these cards and they are a complete deck for this kind of match.</summary>
    public bool IsAllowedDeck(Player player, List<int> cardIds, Rules.MatchType match) =>
        Table<DuelCfg>().DecksCardLimt[match.ToIndex()].IsComplete(cardIds, Table<CardCfgs>())
        && cardIds.All(player.Get<PlayerCards>().Cards.ContainsKey);

    /// <summary>The skins that the cards of a deck wear.</summary>
    public List<int> DressedDeck(Player player, int slot) => Dress(player, player.Get<PlayerCards>().Decks.GetValueOrDefault(slot, []));

    public List<int> Dress(Player player, List<int> cardIds) => cardIds.ConvertAll(id => player.Get<PlayerCards>().Cards[id]);

    public GetTutorialProgressP GetProgress(Player player, GetTutorialProgressQ _) => new(player.Get<PlayerCards>().Progress);

    /// <summary>The guides of the lessons that the player hasn't won.</summary>
    public IEnumerable<GuideNameEnum> GuidesToCome(Player player) => LessonAgent.Guides.Skip((int)player.Get<PlayerCards>().Progress);

    /// <summary>The first lesson gives a whole deck, each later one the card picked from its rewards.</summary>
    public UpgradeCardProgressP CompleteLesson(Player player, UpgradeCardProgressQ request)
    {
        var owned = player.Get<PlayerCards>();
        List<int> gained = owned.Progress switch
        {
            TutorialProgress.Base when request.Pick == 0 => [.. Table<CardTutorialInitCfgs>()[1]!.Rewards],
            TutorialProgress.Base or TutorialProgress.End => [],
            var lesson => [.. Table<DuelCfg>().Quests[(int)lesson].RewardCards.Intersect([request.Pick])],
        };
        if (gained.Count == 0) return new(gained);

        foreach (int id in gained) owned.AddCard(Table<CardCfgs>()[id]!);
        if (owned.Progress == TutorialProgress.Base) owned.Decks.TryAdd(0, [.. gained]);
        owned.Progress++;
        return new(gained);
    }

    public override bool Grant(Player player, CompoundReward reward)
    {
        if (reward.Type != RewardType.DuelGold) return false;
        var owned = player.Get<PlayerCards>();
        owned.Coins = Balance.Add(owned.Coins, reward.Amount);
        return true;
    }

    [Command("completes the duel lessons up to this number and gives their cards")]
    public void Lessons(Player player, int count)
    {
        var owned = player.Get<PlayerCards>();
        var target = (TutorialProgress)Math.Clamp(count, 0, (int)TutorialProgress.End);
        while (owned.Progress < target)
        {
            int pick = owned.Progress == TutorialProgress.Base ? 0 : Table<DuelCfg>().Quests[(int)owned.Progress].RewardCards[0];
            CompleteLesson(player, new(pick));
        }
        owned.Progress = target;
        PushCollection(player);
    }

    [Command("gives a duel card; 0 gives all of them")]
    public void Card(Player player, int cardId)
    {
        foreach (var card in Table<CardCfgs>().Table.Where(card => cardId == 0 || card.Id == cardId))
            player.Get<PlayerCards>().AddCard(card);
        PushCollection(player);
    }

    [Command("sets the number of duel coins")]
    public void DuelCoins(Player player, int count)
    {
        player.Get<PlayerCards>().Coins = Math.Max(0, count);
        PushCollection(player);
    }

    /// <summary>Makes the client reload the collection after a console command.</summary>
    public void PushCollection(Player player)
    {
        player.Push(GetAll(player, new()));
        player.Push(World.Module<SkinModule>().GetSkins(player, new()));
    }
}
