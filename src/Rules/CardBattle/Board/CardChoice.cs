namespace Script.UI.CardBattle.Servers.Battlefields;

/// <summary>Allocation-free card selection: pass lambdas that capture nothing.</summary>
public static class CardChoice
{
    public static CardGroup Where(this CardSequence cards, Func<Card, bool> condition)
    {
        var group = new CardGroup();
        foreach (var card in cards)
        {
            if (condition(card)) group.Add(card);
        }
        return group;
    }

    public static CardGroup Except(this CardSequence cards, Card excepted)
    {
        var group = new CardGroup();
        foreach (var card in cards)
        {
            if (card != excepted) group.Add(card);
        }
        return group;
    }

    public static CardGroup Where(this in CardGroup cards, Func<Card, bool> condition)
    {
        var group = new CardGroup();
        foreach (var card in cards)
        {
            if (condition(card)) group.Add(card);
        }
        return group;
    }

    /// <summary>All cards that share the highest value, in their order.</summary>
    public static CardGroup Highest(this in CardGroup cards, Func<Card, int> value)
    {
        var best = new CardGroup();
        int highest = int.MinValue;
        foreach (var card in cards)
        {
            int own = value(card);
            if (own < highest) continue;
            if (own > highest) best.Clear();
            highest = own;
            best.Add(card);
        }
        return best;
    }

    public static CardGroup Highest(this CardSequence cards, Func<Card, int> value) => cards.ToGroup().Highest(value);
}
