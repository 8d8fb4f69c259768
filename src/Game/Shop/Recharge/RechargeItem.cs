namespace Kelvarin.Game;

/// <summary>One recharge, marked with a bonus until it has been bought once.</summary>
public sealed partial class RechargeItem : Widget
{
    [Stored] SceneObject _normalBkg, _selectedBkg;
    [Stored] Label _goodsName;
    [Stored] Image _goodsIcon;
    [Stored] Label _goodsAmount;

    [Stored] Image _firstChargeIcon;

    /// <summary>Shows the bonus of a selected recharge.</summary>
    [Stored] Button _firstChargeBtn;
    [Stored] Label _firstChargeDesc, _goodsPrice;

    /// <summary>They play when the recharge is selected.</summary>
    [Stored] TweenAnimation[] _selectAnims = [];

    RechargePanel _panel = null!;
    Toggle _toggle = null!;
    int _index;

    public PayRechargeCommodityCfg PayCommodityCfg { get; private set; } = null!;

    public void Initialize(RechargePanel panel)
    {
        _panel = panel;
        _toggle = Get<Toggle>()!;
        _toggle.ValueChanged.Add(OnSelectStateChanged);
        _firstChargeBtn.Clicked.Add(() => _panel.ShowPreviewImage(PayCommodityCfg));
    }

    /// <summary>Sets everything that the item shows, because items are reused.</summary>
    /// <param name="isRecharged">Whether it was bought before.</param>
    public void Display(int index, PayRechargeCommodityCfg cfg, bool isRecharged, ToggleGroup group)
    {
        (_index, PayCommodityCfg) = (index, cfg);
        Object.Name = $"Recharge{index}";
        _toggle.SetWithoutNotify(false);
        _toggle.Group = group;
        Select(false);
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        _goodsName.Text = cfg.Name;
        _goodsIcon.Sprite = cfg.Icon.LoadSprite(AssetRoot);
        _goodsAmount.Text = $"{texts.MulSign}{cfg.Number}";
        _goodsPrice.Text = string.Format(texts.MoneySign, cfg.Yuan);
        _firstChargeIcon.Object.IsActive = !isRecharged;
        if (isRecharged) return;
        _firstChargeIcon.Sprite = cfg.FirstChargeIcon.LoadSprite(AssetRoot);
        _firstChargeDesc.Text = string.Format(texts.FirstChargeDescFmt, cfg.Yuan);
    }

    public void OnSelectStateChanged(bool selected)
    {
        Select(selected);
        if (selected) _panel.OnItemSelected(_index);
    }

    void Select(bool selected)
    {
        _normalBkg.IsActive = _toggle.Interactable = !selected;
        _selectedBkg.IsActive = _firstChargeBtn.Interactable = selected;
        foreach (var animation in _selectAnims)
        {
            if (selected) animation.Restart();
            else animation.Rewind();
        }
    }
}
