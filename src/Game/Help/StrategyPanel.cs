namespace Kelvarin.Game;

/// <summary>A sheet of advice on what to do next.</summary>
public sealed partial class StrategyPanel : Widget
{
    [Stored] Image _background;
    [Stored] SceneObject _itemParent;
    [Stored] Button _backCoverBtn;

    FreeUsedList<StrategyItem> _items = null!;

    public void Display(StrategyType type)
    {
        var sheet = Helper.getCfg<StrategyCfgs>(AssetRoot)[type];
        _background.Sprite = sheet.Background.LoadSprite(AssetRoot);
        _items.Recycle();
        foreach (var strategy in sheet.Strategies) _items.Alloc(_itemParent).Display(strategy);
        Show();
    }

    public override void Hide()
    {
        base.Hide();
        _items.Recycle();
    }

    protected override void OnCreate()
    {
        _items = this.CreatePool<StrategyItem>();
        _backCoverBtn.Clicked.Add(Hide);
    }
}

/// <summary>One step on a <see cref="StrategyPanel"/>.</summary>
public sealed partial class StrategyItem : AssetNodeWidget
{
    [Stored] Label _numberTxt, _firstLineTxt, _seconfLineTxt;
    [Stored, Child<Label>(0)] SceneObject _thirdLineObj;

    /// <summary>One for each character of the title.</summary>
    [Stored] Label[] _titleTxts = [];

    /// <summary>A picture with its name.</summary>
    [Stored, Child<Image>(0), Child<Label>(1)] SceneObject _iconObj;

    public void Display(Strategy strategy)
    {
        _numberTxt.Text = strategy.Number.ToString();
        (_firstLineTxt.Text, _seconfLineTxt.Text) = (strategy.FirstLine, strategy.SecondLine);
        _thirdLineObj.IsActive = !string.IsNullOrWhiteSpace(strategy.ThirdLine);
        _thirdLineObj.GetChildComponent<Label>(0)!.Text = strategy.ThirdLine;
        for (int i = 0; i < _titleTxts.Length; i++) _titleTxts[i].Text = i < strategy.Title.Length ? strategy.Title[i].ToString() : "";
        _iconObj.IsActive = !string.IsNullOrWhiteSpace(strategy.Icon);
        if (!_iconObj.IsActive) return;
        _iconObj.GetChildComponent<Image>(0)!.Sprite = strategy.Icon.LoadSprite(AssetRoot);
        _iconObj.GetChildComponent<Label>(1)!.Text = strategy.IconName;
    }
}
