namespace Kelvarin.Game;

/// <summary>The album of all cards: their pictures, and how each is obtained. At most one entry is open.</summary>
public sealed partial class CardIllustratedPanel : Widget
{
    [Stored] ListView _loopList;
    [Stored] ToggleGroup _toggleGroup;
    [Stored] Toggle _numberToggle;

    /// <summary>One for each <see cref="CardProperty"/>.</summary>
    [Stored] Toggle[] _propertyToggles = [];
    [Stored] Button _backCoverBtn;

    List<CardIllustratedCfg> _cardIllustrates = [];

    /// <summary>The open entry and the illustration that it shows.</summary>
    (int Item, int Slot)? _selectIndex;

    CardIllustratedCfgs Cfg => Helper.getCfg<CardIllustratedCfgs>(AssetRoot);

    public override void Show()
    {
        base.Show();
        _toggleGroup.SwitchAllOff(notify: false);
        _numberToggle.IsOn = true;
    }

    public void OnSelectStateChanged(int item, int slot, bool isOn)
    {
        _selectIndex = isOn ? (item, slot) : null;
        _loopList.Refresh();
    }

    protected override void OnCreate()
    {
        _loopList.Begin(0, (_, index) => OnGetItemByIndex(index));
        _backCoverBtn.Clicked.Add(Hide);
        _numberToggle.ValueChanged.Add(isOn =>
        {
            if (isOn) Display(Cfg.GetIllustratesSortById());
        });
        foreach (var (i, toggle) in _propertyToggles.Index())
        {
            var property = (CardProperty)i;
            toggle.ValueChanged.Add(isOn =>
            {
                if (isOn) Display([.. Enum.GetValues<CardProperty>().OrderBy(p => p != property).SelectMany(Cfg.GetIllustratesByProperty)]);
            });
        }
    }

    void Display(List<CardIllustratedCfg> cards)
    {
        (_cardIllustrates, _selectIndex) = (cards, null);
        _loopList.SetCount(cards.Count + 1);
        _loopList.Refresh();
    }

    ListItem? OnGetItemByIndex(int index)
    {
        if (index < 0) return null;
        if (index >= _cardIllustrates.Count) return _loopList.NewItem("EmptyCardIllustrated".Prefab());
        var item = _loopList.NewItem(nameof(CardIllustratedItem).Prefab())!;
        var entry = item.Get<CardIllustratedItem>()!;
        if (!item.IsInitialized)
        {
            item.IsInitialized = true;
            entry.Initialize(this);
        }
        entry.Display(_cardIllustrates[index], index);
        entry.Open(_selectIndex is { } selected && selected.Item == index ? selected.Slot : null);
        return item;
    }
}
