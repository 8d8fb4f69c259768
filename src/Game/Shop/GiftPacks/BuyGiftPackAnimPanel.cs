namespace Kelvarin.Game;

/// <summary>Celebrates a purchase: a gift pack or a recharge.</summary>
public sealed partial class BuyGiftPackAnimPanel : Widget, IKeyLayer
{
    [Stored] Label _title;
    [Stored] Image _packImg;
    [Stored] Button _confirmBtn;
    [Stored] Label _hint;

    BuyCfg Cfg => Helper.getCfg<BuyCfg>(AssetRoot);

    protected override void OnCreate() => _confirmBtn.Clicked.Add(Hide);

    protected override void OnEnable() => AudioManager.PlayNoWait(AudioChannelType.Foreground, "sound_reward");

    public void Display(PayGiftCommodityCfg cfg)
    {
        _hint.Text = Cfg.GiftAnimPanelHint;
        Display(string.Format(Cfg.GiftAnimPanelFmt, cfg.Name), cfg.GiftPack, hasHint: true);
    }

    public void Display(PayRechargeCommodityCfg cfg) =>
        Display(string.Format(Cfg.RechargeAnimPanelFmt, cfg.Yuan, cfg.Name), cfg.PackImg, hasHint: false);

    void Display(string title, string picture, bool hasHint)
    {
        _title.Text = title;
        _packImg.Sprite = picture.LoadSprite(AssetRoot);
        _packImg.SetNativeSize();
        _hint.Object.Parent!.IsActive = hasHint;
        Object.MoveToFront();
        Show();
    }
}
