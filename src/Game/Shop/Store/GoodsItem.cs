namespace Kelvarin.Game;

/// <summary>One offer of a store.</summary>
public sealed partial class GoodsItem : StoreItem
{
    [Stored] SceneObject _selloutObj;
    [Stored] Label _goodsDesc, _stockText;
    [Stored] Image _moneyIcon;

    /// <param name="stock">How many are left.</param>
    public void Display(Goods goods, int stock)
    {
        string levelOrAmount = goods.Type == GoodsType.Equipment
            ? string.Format(Texts.Level, goods.LevelOrAmount)
            : $"{Texts.MulSign}{goods.LevelOrAmount}";
        Display(goods.Name, goods.Icon, levelOrAmount, $"{goods.Price}");
        _goodsDesc.Text = goods.Desc;
        _moneyIcon.Sprite = Helper.getCfg<MoneyCfg>(AssetRoot)[goods.MoneyType].LoadSprite(AssetRoot);
        _stockText.Text = string.Format(Texts.GoodsStock, stock);
        _selloutObj.IsActive = stock == 0;
    }
}
