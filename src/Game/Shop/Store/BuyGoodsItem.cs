namespace Kelvarin.Game;

/// <summary>One offer of the shop.</summary>
public sealed partial class BuyGoodsItem : StoreItem
{
    protected override void OnSelected(int index) => Player.Current.CrazyShopping.SelectGoods(index);
}
