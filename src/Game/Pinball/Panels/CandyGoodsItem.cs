/*
 * Fills one shop row from a goods entry and hands a click on its button to the pinball panel,
 * which checks the gold and makes the purchase. Display must run before Refresh or a click,
 * because both read the goods that it stores.
 */
namespace Kelvarin.Game.Pinball;

/// <summary>An offer of the table's shop.</summary>
public sealed partial class CandyGoodsItem : AssetNodeWidget
{
    [Stored] Image _candyImg, _coinImg;
    [Stored] Label _candyName, _candyNum, _price;
    [Stored] Button _exchangeBtn;

    /// <summary>Covers the button, which still answers.</summary>
    [Stored] SceneObject _tooDear;

    PinballShopCfg _goodCfg = null!;

    /// <summary>
    /// The field is read at the click, not here, so the panel gets the goods displayed last.
    /// </summary>
    protected override void OnCreate() => _exchangeBtn.Clicked.Add(() => Manager.Instance!.Panel.OnExchangeCandy(_goodCfg));

    public void Display(PinballShopCfg goodCfg)
    {
        _goodCfg = goodCfg;
        var food = Helper.getCfg<FoodCfgs>(AssetRoot)[goodCfg.FoodId]!;
        _candyImg.Sprite = food.Icon.LoadSprite(AssetRoot);
        _candyName.Text = food.Name;
        _candyNum.Text = $"{Helper.getCfg<StringCfg>(AssetRoot).MulSign}{goodCfg.Number}";
        _price.Text = $"{goodCfg.Gold}";
        _coinImg.Sprite = Helper.getCfg<MoneyCfg>(AssetRoot).Gold.LoadSprite(AssetRoot);
        Object.IsActive = true;
    }

    /// <summary>Shows whether so much gold is enough.</summary>
    public void Refresh(int gold) => _tooDear.IsActive = gold < _goodCfg.Gold;
}
