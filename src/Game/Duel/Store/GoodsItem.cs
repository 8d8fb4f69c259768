namespace Kelvarin.Game;

/// <summary>One offer of the duel store.</summary>
public sealed partial class GoodsItem : StoreItem
{
    [Stored] Label _stockText;

    /// <param name="stock">How many are left.</param>
    public void Display(Goods goods, int stock)
    {
        Display(goods);
        _stockText.Text = string.Format(Helper.getCfg<StringCfg>(AssetRoot).GoodsStock, stock);
        ShowSellOut(stock == 0);
    }

    protected override void OnSelected(int index) => Player.Current.Card.SelectGoods(index);
}
