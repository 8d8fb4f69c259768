namespace Kelvarin.Game;

/// <summary>Something for sale, of which the player selects one. Its parent holds the toggle group.</summary>
public abstract partial class StoreItem : Toggle, IAssetNode
{
    [Stored] SceneObject _normalBkg, _selectedBkg;
    [Stored] Label _goodsName;
    [Stored] Image _goodsIcon;
    [Stored] Label _levelOrAmount, _goodsPrice;

    /// <summary>They play when the item is selected.</summary>
    [Stored] TweenAnimation[] _selectAnims = [];

    IAssetRoot? _root;
    Action? _onSelected;

    public IAssetRoot AssetRoot => _root ??= AssetManager.GetRootWindow(Transform);

    protected StringCfg Texts => Helper.getCfg<StringCfg>(AssetRoot);

    /// <summary>Hides the item until there is something to show.</summary>
    public void Initialize(string name, Action onSelected)
    {
        _onSelected = onSelected;
        Object.Name = name;
        Group = Object.Parent!.Get<ToggleGroup>();
        ValueChanged.Add(OnSelectStateChanged);
        Object.IsActive = false;
    }

    protected void Display(string name, string icon, string levelOrAmount, string price)
    {
        Object.IsActive = true;
        (_goodsName.Text, _levelOrAmount.Text, _goodsPrice.Text) = (name, levelOrAmount, price);
        _goodsIcon.Sprite = icon.LoadSprite(AssetRoot);
    }

    /// <summary>A selected item can't be switched off by another tap.</summary>
    protected virtual void OnSelectStateChanged(bool selected)
    {
        _normalBkg.IsActive = Interactable = !selected;
        _selectedBkg.IsActive = selected;
        foreach (var animation in _selectAnims)
        {
            if (selected) animation.Restart();
            else animation.Rewind();
        }
        if (selected) _onSelected?.Invoke();
    }
}
