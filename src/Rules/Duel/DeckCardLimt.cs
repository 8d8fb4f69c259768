using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Why a card can't join a deck.</summary>
public enum DeckRefusal { None, VanguardsFull, GuardsFull, TooCostly }

/// <summary>The cards of each type in a deck, and their total price.</summary>
public readonly record struct DeckAnalyseInfo(int VanguardNum, int GuardNum, int ApCost)
{
    public DeckAnalyseInfo With(CardCfg card) => card.Type == CardType.Vanguard
        ? new(VanguardNum + 1, GuardNum, ApCost + card.Price)
        : new(VanguardNum, GuardNum + 1, ApCost + card.Price);
}

/// <summary>What one deck may hold: cards of each type and their total price.</summary>
/// <param name="DeckSpacing">The gap between the slots in the deck editor.</param>
[Stored]
public readonly partial record struct DeckCardLimt(int VanguardNum, int GuardNum, int ApCost, int DeckSpacing)
{
    /// <summary>The number of cards in a complete deck.</summary>
    public int Size => VanguardNum + GuardNum;

    /// <summary>A full row is reported before a price that is too high.</summary>
    public DeckRefusal CheckInsert(DeckAnalyseInfo deck, CardCfg card)
    {
        var grown = deck.With(card);
        if (grown.VanguardNum > VanguardNum) return DeckRefusal.VanguardsFull;
        if (grown.GuardNum > GuardNum) return DeckRefusal.GuardsFull;
        return grown.ApCost > ApCost ? DeckRefusal.TooCostly : DeckRefusal.None;
    }

    /// <summary>Whether these card ids are a complete deck of different, playable cards within the limits.</summary>
    public bool IsComplete(IReadOnlyCollection<int> cardIds, CardCfgs cards)
    {
        if (cardIds.Count != Size || cardIds.Distinct().Count() != Size) return false;
        DeckAnalyseInfo deck = default;
        foreach (int id in cardIds)
        {
            if (cards[id] is not { IsFiller: false } card || CheckInsert(deck, card) != DeckRefusal.None) return false;
            deck = deck.With(card);
        }
        return true;
    }
}
