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
        _goodsDesc.Text = goods is { Type: GoodsType.Equipment, Desc: "" } ? DescribeEquipment(goods) : goods.Desc;
        _moneyIcon.Sprite = Helper.getCfg<MoneyCfg>(AssetRoot)[goods.MoneyType].LoadSprite(AssetRoot);
        _stockText.Text = string.Format(Texts.GoodsStock, stock);
        _selloutObj.IsActive = stock == 0;
    }

    /// <summary>What the piece adds to a dragon at the level that is sold, in the words of the dragon's app.</summary>
    string DescribeEquipment(Goods goods)
    {
        var piece = Helper.getCfg<EquipCfgs>(AssetRoot)[goods.ItemId];
        string element = Helper.getCfg<DragonShareCfg>(AssetRoot).PropertyText[(int)piece.ElementType];
        string gain = piece.AddPropertyType == AddPropertyType.Attack ? Texts.BreedAddAttack : Texts.BreedAddHp;
        return string.Format(gain, piece.AddPropertyValue * goods.LevelOrAmount) + "\n"
            + string.Format(Texts.BreedProperty, element, piece.Defense * goods.LevelOrAmount);
    }
}
