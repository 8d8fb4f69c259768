namespace Kelvarin.Game;

/// <summary>One offer of the duel store. Its parent holds the toggle group.</summary>
public sealed partial class GoodsItem : Toggle, IAssetNode
{
    [Stored] SceneObject _normalBkg, _selectedBkg;
    [Stored] Label _goodsName;
    [Stored] Image _goodsIcon;
    [Stored] SceneObject _selloutObj;
    [Stored] Label _goodsDesc, _goodsPrice, _levelOrAmount, _stockText;
    [Stored] Image _moneyIcon;

    /// <summary>They play when the offer is selected.</summary>
    [Stored] TweenAnimation[] _selectAnims = [];

    int _index;

    public IAssetRoot AssetRoot => AssetManager.Anchor;

    public void Initialize(int index)
    {
        _index = index;
        Object.Name = $"Goods{index}";
        Group = Object.Parent!.Get<ToggleGroup>();
        ValueChanged.Add(OnSelectStateChanged);
        Object.IsActive = false;
    }

    /// <param name="stock">How many are left.</param>
    public void Display(Goods goods, int stock)
    {
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        (_goodsName.Text, _goodsDesc.Text, _goodsPrice.Text) = (goods.Name, goods.Desc, $"{goods.Price}");
        _goodsIcon.Sprite = goods.Icon.LoadSprite(AssetRoot);
        _moneyIcon.Sprite = Helper.getCfg<MoneyCfg>(AssetRoot)[goods.MoneyType].LoadSprite(AssetRoot);
        _levelOrAmount.Text = goods.Type == GoodsType.Equipment
            ? string.Format(texts.Level, goods.LevelOrAmount)
            : $"{texts.MulSign}{goods.LevelOrAmount}";
        _stockText.Text = string.Format(texts.GoodsStock, stock);
        ShowSellOut(stock == 0);
    }

    public void ShowSellOut(bool show) => _selloutObj.IsActive = show;

    public void OnSelectStateChanged(bool selected)
    {
        _normalBkg.IsActive = Interactable = !selected;
        _selectedBkg.IsActive = selected;
        foreach (var animation in _selectAnims)
        {
            if (selected) animation.Restart();
            else animation.Rewind();
        }
        if (selected) Player.Current.Card.SelectGoods(_index);
    }
}
