using Kelvarin.Rules;

namespace Script.UI.CardBattle.Servers;

/// <summary>The tables that a battle is played by. Nothing writes to them, so any number of battles may share them.</summary>
public sealed record BattleTables(CardCfgs Cards, CardSkinCfgs Skins, CardSkillCfgs Skills, CardBuffCfgs Buffs, CardAIInitCfgs Computers)
{
    /// <summary>The card of a skin; throws if the tables lack the skin or the card.</summary>
    public CardCfg CardOfSkin(int skinId) => Cards[Skins[skinId].CardId] ?? throw new KeyNotFoundException($"no card for skin {skinId}");
}
