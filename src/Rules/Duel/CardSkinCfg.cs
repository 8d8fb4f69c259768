using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>A look of a card. Hands, decks and the board name cards by skin.</summary>
public sealed partial class CardSkinCfg
{
    [Stored] public string Name = "";
    [Stored] public int CardId;
    [Stored, Sprite] public string Icon = "";
    [Stored, Sprite] public string BoardIcon = "";

    /// <summary>Picture of the card that is sent by post.</summary>
    [Stored, Sprite] public string EntityIcon = "";
}

public sealed partial class CardSkinCfgs
{
    [Stored] public Dictionary<int, CardSkinCfg> _skinCfgs = [];

    public CardSkinCfg this[int skinId] => _skinCfgs[skinId];

    public bool Contains(int skinId) => _skinCfgs.ContainsKey(skinId);
}
