using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The face of any card in any skin, for every screen that shows a whole card.</summary>
public sealed partial class CardNormalItem : CardFace
{
    public void Display(int cardId, int skinId) => Draw(cardId, skinId);

    /// <inheritdoc cref="CardFace.DrawNamedSkin"/>
    public void DisplaySkin(int skinId) => DrawNamedSkin(skinId);

    /// <exception cref="ArgumentException">It is a gift pack, which has no face.</exception>
    public void Display(MailableCard mailableCard)
    {
        var cfg = Cfg<MailableCardCfgs>().Mailables[mailableCard.CfgId];
        if (cfg.Type == MailableCardType.GiftPack) throw new ArgumentException("不能在卡牌里面显示礼包", nameof(mailableCard));
        DisplaySkin(cfg.CfgId);
    }

    /// <summary>Sets the size of the skill text; a text too long for the card is drawn smaller.</summary>
    public void SetSkillDescFontSize(int fontSize) => _skilldesc.FontSize = _skilldesc.ResizeTextMaxSize = fontSize;
}
