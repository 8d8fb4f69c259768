namespace Kelvarin.Rules;

/// <summary>The album must say how to get each card, and lead to the shop only for cards that can be drawn there.</summary>
sealed class AlbumChecks : ITableCheck
{
    public void Check(ITables tables, TableProblems faults)
    {
        var drawn = tables.Get<BuyCfg>().PickCardCfg.CardPools.SelectMany(pool => pool.Cards).Select(card => card.Id).ToHashSet();
        foreach (var card in tables.Get<CardIllustratedCfgs>().Table)
            foreach (var look in card.Illustrates)
            {
                faults.Require(look.LineInfos.Length > 0, look, $"say how to get skin {look.SkinId}, in LineInfos");
                if (look.LineInfos.Any(line => line.LineSuffix == LineSuffixType.GoBtn))
                    faults.Require(drawn.Contains(look.SkinId), look, $"{look.SkinId} is in no card pool of BuyCfg, so it can't be drawn");
            }
    }
}
