namespace Kelvarin.Game;

/// <summary>One offer of a store, of which the player selects one. Its parent holds the toggle group.</summary>
public abstract partial class StoreItem : Toggle, IAssetNode
{
    [Stored] SceneObject _normalBkg, _selectedBkg;
    [Stored] Label _goodsName;
    [Stored] Image _goodsIcon;
    [Stored] SceneObject _selloutObj;
    [Stored] Label _goodsDesc, _goodsPrice, _levelOrAmount;
    [Stored] Image _moneyIcon;

    /// <summary>They play when the offer is selected.</summary>
    [Stored] TweenAnimation[] _selectAnims = [];

    IAssetRoot? _root;
    int _index;

    public IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);

    public void Initialize(int index)
    {
        _index = index;
        Object.Name = $"Goods{index}";
        Group = Object.Parent!.Get<ToggleGroup>();
        ValueChanged.Add(OnSelectStateChanged);
        Object.IsActive = false;
    }

    public void Display(Goods goods)
    {
        var texts = Helper.getCfg<StringCfg>(AssetRoot);
        (_goodsName.Text, _goodsDesc.Text, _goodsPrice.Text) = (goods.Name, goods.Desc, $"{goods.Price}");
        _goodsIcon.Sprite = goods.Icon.LoadSprite(AssetRoot);
        _moneyIcon.Sprite = Helper.getCfg<MoneyCfg>(AssetRoot)[goods.MoneyType].LoadSprite(AssetRoot);
        _levelOrAmount.Text = goods.Type == GoodsType.Equipment
            ? string.Format(texts.Level, goods.LevelOrAmount)
            : $"{texts.MulSign}{goods.LevelOrAmount}";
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
        if (selected) OnSelected(_index);
    }

    protected abstract void OnSelected(int index);
}
