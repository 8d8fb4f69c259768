namespace Kelvarin.Game;

/// <summary>One recharge, marked with a bonus until it has been bought once.</summary>
public sealed partial class RechargeItem : StoreItem
{
    [Stored] Image _firstChargeIcon;

    /// <summary>Shows the bonus of a selected recharge. Until then, a tap here selects it.</summary>
    [Stored] Button _firstChargeBtn;
    [Stored] Label _firstChargeDesc;

    /// <summary>Raised when the player wants to see the bonus.</summary>
    public Signal BonusClicked => _firstChargeBtn.Clicked;

    /// <param name="isRecharged">Whether it was bought before.</param>
    public void Display(PayRechargeCommodityCfg cfg, bool isRecharged)
    {
        Display(cfg.Name, cfg.Icon, $"{Texts.MulSign}{cfg.Number}", string.Format(Texts.MoneySign, cfg.Yuan));
        _firstChargeIcon.Object.IsActive = !isRecharged;
        _firstChargeIcon.Sprite = cfg.FirstChargeIcon.LoadSprite(AssetRoot);
        _firstChargeDesc.Text = string.Format(Texts.FirstChargeDescFmt, cfg.Yuan);
    }

    protected override void OnSelectStateChanged(bool selected)
    {
        _firstChargeBtn.Object.IsActive = selected;
        base.OnSelectStateChanged(selected);
    }
}
