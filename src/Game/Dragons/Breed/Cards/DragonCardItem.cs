namespace Kelvarin.Game;

/// <summary>The face of a card that a dragon gives.</summary>
public sealed partial class DragonCardItem : CardFace
{
    public void Display(int skinId) => Draw(Cfg<CardSkinCfgs>()[skinId].CardId, skinId);
}
