using NetMsg.Card;

namespace Kelvarin.Rules;

sealed class CardChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var (cards, skills, skins, mails, numbers) = (tables.Get<CardCfgs>(), tables.Get<CardSkillCfgs>(),
            tables.Get<CardSkinCfgs>(), tables.Get<MailableCardCfgs>(), tables.Get<NumberCfg>());
        foreach (var card in cards.Table.Where(card => !card.IsFiller))
        {
            if (skins.Contains(card.Id) && skins[card.Id].CardId != card.Id)
            {
                faults.Add(card,
                    $"{card.Id} is a skin of another card: make this row a filler, and give {card.Name} the next free number");
                continue;
            }
            faults.Require(skills[card.Id] is not null, skills, $"row {card.Id} is missing: the card {card.Name} needs its skill");
            faults.Require(card.Skins is [var first, ..] && first == card.Id, card, $"the first skin of {card.Name} must be {card.Id}");
            foreach (int skin in card.Skins)
                faults.Require(skins.Contains(skin) && skins[skin].CardId == card.Id, card,
                    $"skin {skin} is missing in CardSkinCfgs, or belongs to another card");
            int highest = Math.Max(card.Price, Math.Max(card.Attack, card.Hp));
            faults.Require(highest < Math.Min(numbers.LargeSizeNumbers.Length, numbers.MediumSizedNumbers.Length),
                numbers, $"there is no picture for {highest}, which {card.Name} shows");
        }
        foreach (var (id, mail) in mails.Mailables)
        {
            bool exists = mail.Type switch
            {
                MailableCardType.Card => cards[mail.CfgId] is { IsFiller: false },
                MailableCardType.Skin => skins.Contains(mail.CfgId),
                _ => tables.Get<PayCfg>()[mail.CfgId] is PayGiftCommodityCfg,
            };
            faults.Require(exists, mail, $"entry {id}: there is no {mail.Type} {mail.CfgId}");
        }
        foreach (var property in Enum.GetValues<CardProperty>())
            faults.Require(tables.Get<CardIllustratedCfgs>().Table.Any(row => row.Property == property),
                tables.Get<CardIllustratedCfgs>(), $"the handbook has no {property} card");
        foreach (var picture in tables.Get<CardIllustratedCfgs>().Table.SelectMany(row => row.Illustrates))
            faults.Require(skins.Contains(picture.SkinId), picture, $"there is no skin {picture.SkinId}");
    }
}

sealed class DuelChecks : ITableCheck
{
    const int DeckSize = 10;

    public void Check(ITables tables, TableProblems faults)
    {
        var (duel, battle, ranks, cards, tutorials) = (tables.Get<DuelCfg>(), tables.Get<CardBattleCfg>(),
            tables.Get<DuelDanCfgs>(), tables.Get<CardCfgs>(), tables.Get<CardTutorialInitCfgs>());
        faults.Require(duel.DecksCardLimt.Length == 2, duel, "DecksCardLimt has an entry for normal matches and one for ranked ones");
        foreach (var deck in duel.DecksCardLimt)
            faults.Require(deck.VanguardNum + deck.GuardNum == DeckSize, duel,
                $"DecksCardLimt: VanguardNum and GuardNum must make {DeckSize} cards");
        faults.Require(duel.Quests.Length == (int)TutorialProgress.End, duel,
            $"there are {(int)TutorialProgress.End} Quests, one for each step of the tutorial");
        for (int i = 0; i < duel.Quests.Length; i++)
            faults.Require(duel.Quests[i].ChallengeCfgId == i + 1 && tutorials[i + 1] is not null, duel.Quests[i],
                $"quest {i + 1} must be played in row {i + 1} of CardTutorialInitCfgs");
        if (tutorials[1]?.Rewards is { } start && duel.DecksCardLimt is [var limit, ..])
            faults.Require(limit.IsComplete(start, cards), tutorials[1]!, "Rewards is a new player's only deck, "
                + $"so it needs {limit.VanguardNum} vanguards and {limit.GuardNum} guards for at most {limit.ApCost} points");
        foreach (int[] rewards in battle._systemLvlReward)
            faults.Require(rewards.Length == 3 && rewards.All(coins => coins > 0), battle,
                "_systemLvlReward needs three rewards above 0 at each level, for win, tie and loss");
        faults.Require(battle._materialRewards.Length == 3 && battle._materialRewards.All(list => list.Length > 0),
            battle, "_materialRewards needs a list for win, tie and loss");
        faults.Require(ranks.Length == Enum.GetValues<DanType>().Length, ranks, "each rank needs a row");
        faults.Require(ranks.WinScore > 0 && ranks.DanCriterion % ranks.WinScore == 0, ranks,
            "DanCriterion must be a multiple of WinScore, a star for each win");
        foreach (var row in ranks.Table)
            faults.Require(row.DiamondAmount > 0, row, $"{row.DanName} needs a DiamondAmount, also in place of a skin that is owned");
        foreach (var row in ranks.Table.Where(row => row.SeasonRwd == SeasonRwdType.Card))
            faults.Require(!duel.SkinPools.Any(pool => pool.Skins.Contains(row.SkinId)), row,
                $"skin {row.SkinId} is a season's reward, so it can't be in a SkinPool");
        faults.Require(tables.Get<CardAIInitCfgs>().Length >= 4, tables.Get<CardAIInitCfgs>(),
            "there must be at least 4 opponents: the last one is never drawn");
        faults.Require(tables.Get<CardBattleInitCfgs>().Length == 2, tables.Get<CardBattleInitCfgs>(),
            "there is a row for normal and friend matches and one for ranked ones");
        faults.Require(tables.Get<FoodCfgs>()[duel.DrawFoodId] is not null, duel, $"DrawFoodId: there is no food {duel.DrawFoodId}");
        foreach (var opponent in tables.Get<CardAIInitCfgs>().Table.SelectMany(row => row.Fighters).Where(fighter => !fighter.RealPlayer))
            faults.Require(duel.DecksCardLimt is [var normal, ..] && normal.IsComplete(opponent.Decks, cards), opponent,
                $"{opponent.Name} must keep to the limits of a normal deck");
        foreach (var goods in duel.GoodsPool)
            faults.Require(goods.MoneyType == MoneyType.DuelCoin, goods, $"{goods.Name} is sold for duel coins");
    }
}
