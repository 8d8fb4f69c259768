using NetMsg.Card;

namespace Kelvarin.Game;

/// <summary>The face of a mailable card: a card in its skin, or a gift pack.</summary>
public sealed partial class PostCardItem : CardFace
{
    public MailableCard MailCard { get; private set; } = new();

    public void Display(MailableCard card)
    {
        MailCard = card;
        var cfg = Cfg<MailableCardCfgs>().Mailables[card.CfgId];
        bool isPack = cfg.Type == MailableCardType.GiftPack;
        // A gift pack has only its picture, which is the first child.
        foreach (var part in Object.Children.Skip(1)) part.IsActive = !isPack;
        if (!isPack)
        {
            DrawNamedSkin(cfg.CfgId);
            return;
        }
        Show();
        _cardIcon.Sprite = ((PayGiftCommodityCfg)Cfg<PayCfg>()[cfg.CfgId]!).MailableIcon.LoadSprite(AssetRoot);
    }
}
