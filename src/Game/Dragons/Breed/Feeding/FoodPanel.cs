using NetMsg.Food;

namespace Kelvarin.Game;

/// <summary>The food stock on three shelves. While it is open, the window's food button feeds the chosen food.</summary>
public sealed partial class FoodPanel : Frame, IMessageListener
{
    const float ThrowTime = 0.3f;

    static readonly Color _idleButtonColor = new(0.6f, 0.6f, 0.6f);

    [Stored] public FoodBoxList Sugar, Cake, Fruit;

    /// <summary>The panel's own bars, which the property panel fills along with its hidden ones.</summary>
    [Stored] public PropertyItem HpPro, HappyPro;

    [Stored] SceneObject _eatEffect, _noFoodTipObj;
    [Stored] float _eatEffectTime = 1.8f;
    [Stored] PropertyPanel _propertyPanel;
    [Stored] Image _thrownFood;

    readonly TimerValueRef _effectTimer = new();
    FoodItem? _lastSelectedFood;

    /// <summary>The chosen food ran out, and no other has been chosen since.</summary>
    bool _isUsedUp;

    public FreeUsedList<FoodItem> FreeFoodItemList { get; private set; } = null!;

    public ModuleEnum ModuleEnum => ModuleEnum.Food;

    static BreedManager Manager => BreedManager.Instance;

    protected override void OnCreate() => FreeFoodItemList = this.CreatePool<FoodItem>();

    public void OnFoodButtonClick()
    {
        if (IsVisible)
        {
            Feeding();
            return;
        }
        // A double click must not feed what was chosen last time.
        World.Part<PointerEvents>().EndClick();
        Show();
    }

    public override void Show()
    {
        base.Show();
        Manager.CurrentPanelType = BreedManager.PanelType.Food;
        Manager.FoodBt.SetText(Manager.StringCfgs.FoodProvisioning);
        Manager.EquipObj.IsActive = false;
        TintButton(_lastSelectedFood is null ? _idleButtonColor : Color.White);
        RefreshShelves();
    }

    public override void Hide()
    {
        base.Hide();
        TintButton(Color.White);
        // They would go on when the panel is shown again, perhaps for another dragon.
        _eatEffect.IsActive = _thrownFood.Object.IsActive = false;
    }

    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable message)
    {
        if (message is NoticeNewFoodP) RefreshShelves();
    }

    static void TintButton(Color color) => Manager.FoodBt.Get<Image>()!.Color = color;

    async void RefreshShelves()
    {
        var stock = await Player.Current.Food.GetFoodInfoAsync().While(this.BeginRefresh());
        _noFoodTipObj.IsActive = stock.Count == 0;
        foreach (var foods in Manager.FoodCfgs.Table.GroupBy(food => food.FoodType))
        {
            var shelf = foods.Key switch { FoodType.Fruit => Fruit, FoodType.Cake => Cake, _ => Sugar };
            shelf.MakeRoom(foods.Count());
            foreach (var (slot, cfg) in foods.Index())
                if (stock.GetValueOrDefault(cfg.Id) is { } food) shelf.Display(slot, food, this);
        }
    }

    public void SelectedFood(FoodItem food)
    {
        _lastSelectedFood?.ClearChoice();
        (_lastSelectedFood, _isUsedUp) = (food, false);
        food.ShowChoice();
        TintButton(Color.White);
    }

    public void Feeding()
    {
        if (_lastSelectedFood is not { FoodCount: > 0 } food)
        {
            FlyTip.Refuse(_isUsedUp ? Manager.StringCfgs.NeedMoreFood : Manager.StringCfgs.PlzChooseFood);
            return;
        }
        if (Manager.IsWornPieceUpgrading) return;
        ShowGains(food.FoodCfg, Manager.DragonInfo);
        PlayEating(food);
        Player.Current.Dragons.EatFoodReq(Manager.DragonInfo.Id, food.FoodCfg);
        _propertyPanel.RefreshAllProperty();
        food.RefreshCount();
        if (food.FoodCount > 0) return;

        (_lastSelectedFood, _isUsedUp) = (null, true);
        TintButton(_idleButtonColor);
        RefreshShelves();
    }

    /// <summary>Floats what the food will bring; call it before feeding.</summary>
    static void ShowGains(FoodConfig food, Dragon dragon)
    {
        if (food.GetGain(dragon.Cfg.AttrType) is { } gain && (gain.Property != PropertyType.Lv || dragon.Level < dragon.MaxLevel))
            Manager.ShowPropertyValueItem(gain.Property, gain.Amount, gain.Unit);
        ShowFeeling(PropertyType.Happy, dragon.HappyExp, food.HappyInc);
        if (dragon.IsActiveFriendShip()) ShowFeeling(PropertyType.Frendship, dragon.FriendExp, food.FriendInc);
    }

    static void ShowFeeling(PropertyType type, int value, int gain)
    {
        if (value >= Dragon.MaxPropertyValue) return;
        if (value + gain < Dragon.MaxPropertyValue) Manager.ShowPropertyValueItem(type, 1);
        else Manager.ShowPropertyValueItem(type, Manager.BreedCfg.FeedFullTxt);
    }

    /// <summary>Throws the food from its shelf into the dragon's mouth.</summary>
    void PlayEating(FoodItem food)
    {
        var mouth = new Vector3(Manager.MouthPoint, 0);
        var thrown = _thrownFood.Transform;
        thrown.KillTweens();
        _thrownFood.Sprite = food.FoodIcon.Sprite;
        _thrownFood.Object.IsActive = true;
        (thrown.Position, thrown.LocalScale) = (food.FoodIcon.Transform.Position, new(1.3f));
        thrown.MoveWorldTo(mouth, ThrowTime).Ease(Ease.OutQuad);
        thrown.ScaleTo(0.3f, ThrowTime + 0.1f).Ease(Ease.InQuart).OnComplete(() => _thrownFood.Object.IsActive = false);
        _eatEffect.Transform.Position = mouth;
        this.ShowEffect(_eatEffect, _eatEffectTime, _effectTimer);
        Manager.Eat();
    }
}
