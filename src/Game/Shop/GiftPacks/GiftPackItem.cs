using NetMsg.CrazyShopping;

namespace Kelvarin.Game;

/// <summary>One gift pack on sale.</summary>
public sealed partial class GiftPackItem : Widget
{
    [Stored] Image _icon;
    [Stored] Label _name, _infoText, _price, _desc;
    [Stored] Button _exampleBtn, _buyBtn;

    PayGiftCommodityCfg _cfg = null!;

    public void Initialize(GiftPackPanel panel)
    {
        _exampleBtn.Clicked.Add(() => panel.ExamplesPanel.Display(_cfg));
        _buyBtn.Clicked.Add(() => panel.Buy(_cfg));
    }

    public void Display(GiftPackageInfo info)
    {
        _cfg = (PayGiftCommodityCfg)Helper.getCfg<PayCfg>(AssetRoot)[info.GiftId]!;
        Object.Name = $"GiftPack{info.GiftId}";
        var texts = Helper.getCfg<BuyCfg>(AssetRoot);
        _icon.Sprite = _cfg.Icon.LoadSprite(AssetRoot);
        (_name.Text, _infoText.Text) = (_cfg.Name, _cfg.Description);
        _price.Text = string.Format(texts.GiftPriceFmt, _cfg.Yuan);
        _desc.Text = string.Format(texts.GiftHintFmt, info.Number);
    }
}
