namespace Kelvarin.Game.Breed;

/// <summary>The cards that the shown kind of dragon can give.</summary>
[StoredName("BreedViewCardPanel")]
public sealed partial class ViewCardPanel : Frame
{
    const int _cardNum = 4;

    [Stored] Label _title, _hint;
    [Stored] Button _entityView;
    [Stored] Image _entityImage;

    /// <summary>Each row centres its share of the slots.</summary>
    [Stored] SceneObject[] _rows = [];

    readonly DragonCardItem[] _dragonCardItems = new DragonCardItem[_cardNum];
    readonly DragonCardItemBlockWidget[] _dragonCardBlockWidgets = new DragonCardItemBlockWidget[_cardNum];
    SceneObject? _returnParent;
    int _returnIndex;

    static BreedManager Manager => BreedManager.Instance;

    protected override void OnWake()
    {
        (_returnParent, _returnIndex) = (Manager.RetureBt.Object.Parent, Manager.RetureBt.Object.SiblingIndex);
        _title.Text = Manager.BreedCfg.ViewPanelTitle;
        _hint.Text = Manager.BreedCfg.BreedViewCardHint;
        _entityView.Clicked.Add(() => _entityView.Object.IsActive = false);
        var template = AssetManager.RequireGameObject(Manager.BreedCfg.ViewPanelCardPrefab, AssetRoot);
        for (int i = 0; i < _cardNum; i++)
        {
            var slot = template.Copy(_rows[i * _rows.Length / _cardNum]);
            _dragonCardItems[i] = slot.Get<DragonCardItem>()!;
            _dragonCardBlockWidgets[i] = slot.Get<DragonCardItemBlockWidget>()!;
        }
    }

    public override void Show()
    {
        base.Show();
        Manager.RetureBt.Object.SetParent(Object, keepWorld: true);
        RefreshCard();
    }

    public override void Hide()
    {
        base.Hide();
        _entityView.Object.IsActive = false;
        Manager.RetureBt.Object.SetParent(_returnParent, keepWorld: true);
        Manager.RetureBt.Object.SiblingIndex = _returnIndex;
    }

    public void RefreshCard()
    {
        var cards = Manager.DragonInfo.Cfg.Cards;
        for (int i = 0; i < _cardNum; i++)
        {
            _dragonCardItems[i].Object.IsActive = i < cards.Length;
            if (i >= cards.Length) continue;
            _dragonCardItems[i].Display(cards[i].SkinId);
            _dragonCardBlockWidgets[i].Refresh(cards[i]);
        }
    }

    /// <summary>Shows the card's large picture until it is tapped.</summary>
    public void DisplayEntityView(int skinId)
    {
        _entityImage.Sprite = Helper.getCfg<CardSkinCfgs>(AssetRoot)[skinId].EntityIcon.LoadSprite(AssetRoot);
        _entityView.Object.IsActive = true;
        _entityView.Object.MoveToFront();
    }
}
