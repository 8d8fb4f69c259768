using NetMsg.Card;

namespace Kelvarin.Server;

/// <summary>A player's collection.</summary>
[StoredName("PlayerCards", Aliases = ["Duelist"])]
sealed partial class PlayerCards
{
    [Stored] public int Coins;
    [Stored] public TutorialProgress Progress;

    /// <summary>The skin that each owned card wears, by card id.</summary>
    [Stored] public Dictionary<int, int> Cards = [];

    /// <summary>The owned skins, including the base skin of every owned card.</summary>
    [Stored] public List<int> Skins = [];

    /// <summary>The card ids of each deck by its slot. Only complete decks are kept.</summary>
    [Stored] public Dictionary<int, List<int>> Decks = [];

    /// <summary>Returns false if it is owned already.</summary>
    public bool AddSkin(int skinId)
    {
        if (Skins.Contains(skinId)) return false;
        Skins.Add(skinId);
        return true;
    }

    /// <summary>A second copy changes nothing, and the table's filler row is never owned.</summary>
    public void AddCard(CardCfg card)
    {
        if (!card.IsFiller && Cards.TryAdd(card.Id, card.Id)) AddSkin(card.Id);
    }
}
