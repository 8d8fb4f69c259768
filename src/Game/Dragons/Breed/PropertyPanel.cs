namespace Kelvarin.Game;

/// <summary>What the level button does.</summary>
public enum UpgradeButtonType { Upgrade, Evolution, Fuse }

/// <summary>The dragon app's first page: the dragon's values, and the buttons that make it grow.</summary>
public sealed partial class PropertyPanel : Widget, INotifierEventListener
{
    const int _combatPowerAll = 999;

    static readonly Color _inactiveColor = new(0.5f, 0.5f, 0.5f);

    [Stored] public Image AttrImg;
    [Stored] public Label IceValue, FireValue, ThunderValue, PosionValue, LevelText;
    [Stored] public PropertyItem ExpPro, PowerPro, GrowthPro, HappyPro, FriendshipPro;
    [Stored] public Button UpgradeBt, ViewCardBtn, FriendshipBt;
    [Stored] public Breed.ViewCardPanel ViewCardPanel;
    [Stored] public RectTransform SkillRect;
    [Stored] SceneObject _lvlupEffect;
    [Stored] float _lvlupEffectTime = 2;
    [Stored] Label _upgradeCaption, _upgradeLvltip, _upgradeFuse, _upgradeEvolution, _friendUnActiveTip, _skillName, _skillDes;
    [Stored] Image _skillIcon;

    readonly TimerValueRef _effectTimer = new();
    Color _friendshipBarActiveColor;
    UpgradeButtonType _upgradeButtonType;
    int _combatPowerNow;

    static BreedManager Manager => BreedManager.Instance;
    static Dragon Dragon => Manager.DragonInfo;
    static StringCfg Strings => Manager.StringCfgs;

    public string Name { set => Manager.SetPageName(value); }
    public Sprite Attribute { set => AttrImg.Sprite = value; }
    public int Exp { set => ExpPro.Display(value, Manager.DragonExpCfgs[Dragon.Level]!.NeedExp); }
    public int IceDef { set => IceValue.Text = FormatDefence(value); }
    public int FireDef { set => FireValue.Text = FormatDefence(value); }
    public int StormDef { set => ThunderValue.Text = FormatDefence(value); }
    public int PoisonDef { set => PosionValue.Text = FormatDefence(value); }
    public int GrowpExp { set => GrowthPro.Display(value, Dragon.MaxPropertyValue); }

    public int Happly
    {
        set
        {
            HappyPro.Display(value, Dragon.MaxPropertyValue);
            Manager.FoodPanel.HappyPro.Display(value, Dragon.MaxPropertyValue);
        }
    }

    public int Health
    {
        set
        {
            Manager.HpPro.Display(value, Dragon.HpMax);
            Manager.FoodPanel.HpPro.Display(value, Dragon.HpMax);
        }
    }

    public int CombatPower
    {
        get => _combatPowerNow;
        set
        {
            _combatPowerNow = value;
            PowerPro.Display(value, _combatPowerAll);
        }
    }

    /// <summary>Also decides what the level button does.</summary>
    public int Level
    {
        set
        {
            if (Dragon.IsEvolved()) UpgradeButtonType = value >= Dragon.MaxLevel ? UpgradeButtonType.Fuse : UpgradeButtonType.Upgrade;
            else UpgradeButtonType = value >= Dragon.Cfg.EvoLv ? UpgradeButtonType.Evolution : UpgradeButtonType.Upgrade;
            LevelText.Text = $"{value}";
        }
    }

    /// <summary>The button also names the step after this one, and the level that it needs.</summary>
    public UpgradeButtonType UpgradeButtonType
    {
        get => _upgradeButtonType;
        set
        {
            _upgradeButtonType = value;
            bool hasNext = value != UpgradeButtonType.Fuse;
            bool evolvesNext = value == UpgradeButtonType.Upgrade && !Dragon.IsEvolved();
            _upgradeCaption.Text = value switch
            {
                UpgradeButtonType.Evolution => Strings.Evolve,
                UpgradeButtonType.Fuse => Strings.Fuse,
                _ => Strings.Upgrade,
            };
            int nextLevel = evolvesNext ? Manager.BreedCfg.EvolutionLvlLimit : Manager.BreedCfg.FuseLvlLimit;
            _upgradeLvltip.Text = string.Format(Strings.Level, nextLevel);
            _upgradeLvltip.Object.IsActive = hasNext;
            _upgradeEvolution.Object.IsActive = evolvesNext;
            _upgradeFuse.Object.IsActive = hasNext && !evolvesNext;
        }
    }

    public int Friendship
    {
        set
        {
            bool isActive = Dragon.IsActiveFriendShip();
            FriendshipPro.Display(value, Dragon.MaxPropertyValue);
            FriendshipPro.Value.Color = isActive ? Color.White : _inactiveColor;
            FriendshipPro.ProgressBar.Color = isActive ? _friendshipBarActiveColor : _inactiveColor;
            FriendshipBt.Interactable = isActive;
            _friendUnActiveTip.Text = value > 0 ? "" : Manager.DragonShareCfg.FriendTipText[isActive ? 1 : 0];
        }
    }

    static string FormatDefence(int value) => value >= 0 ? $"+{value}%" : $"{value}%";

    protected override void OnCreate()
    {
        _friendshipBarActiveColor = FriendshipPro.ProgressBar.Color;
        UpgradeBt.Clicked.Add(OnUpgradeClick);
        FriendshipBt.Clicked.Add(OnFriendshipClick);
        ViewCardBtn.Clicked.Add(ViewCardPanel.Show);
    }

    public override void Show()
    {
        base.Show();
        Manager.CurrentPanelType = BreedManager.PanelType.Property;
        Manager.FoodBt.SetText(Strings.BreedFood);
        Manager.FoodBt.Object.IsActive = true;
        Manager.EquipObj.IsActive = true;
        UpgradeBt.Interactable = true;
    }

    public void EndLevelUpEffect() => _lvlupEffect.IsActive = false;

    public void Refresh()
    {
        Name = Manager.DragonName;
        Attribute = Manager.DragonShareCfg.Propertys[(int)Dragon.Cfg.AttrType].LoadSprite(AssetRoot);
        RefreshAllProperty();
        var skill = Manager.SkillConfigs[Dragon.CharacterId];
        SkillRect.Object.IsActive = skill is not null;
        if (skill is null) return;
        _skillName.Text = skill.Name;
        _skillDes.Text = skill.Describe;
        _skillIcon.Sprite = skill.Icon.LoadSprite(AssetRoot);
    }

    /// <summary>Shows the values that levels and equipment change.</summary>
    public void RefreshBaseProperty()
    {
        var dragon = Dragon;
        (Level, Health, Exp, CombatPower) = (dragon.Level, dragon.NowHp, dragon.NowExp, dragon.Attack);
        (IceDef, FireDef, StormDef, PoisonDef) = (dragon.IceDef, dragon.FireDef, dragon.StormDef, dragon.PoisonDef);
    }

    public void RefreshAllProperty()
    {
        RefreshBaseProperty();
        (GrowpExp, Happly, Friendship) = (Dragon.GrowthExp, Dragon.HappyExp, Dragon.FriendExp);
    }

    void OnUpgradeClick()
    {
        if (Manager.IsWornPieceUpgrading) return;
        switch (_upgradeButtonType)
        {
            case UpgradeButtonType.Upgrade:
                LevelUp();
                break;
            case UpgradeButtonType.Evolution:
                Evolve();
                break;
            case UpgradeButtonType.Fuse:
                _mergeSelectPanel.Show();
                break;
        }
    }

    void LevelUp()
    {
        var dragon = Dragon;
        int cost = Manager.DragonExpCfgs[dragon.Level]!.NeedExp;
        if (dragon.NowExp < cost)
        {
            FlyTip.Refuse(Strings.NeedMoreExp);
            return;
        }
        var (health, attack) = (dragon.NowHp, dragon.Attack);
        Player.Current.Dragons.UpgradeDragon(dragon.Id, cost);
        Manager.ShowPropertyValueItem(PropertyType.HP, dragon.NowHp - health);
        Manager.ShowPropertyValueItem(PropertyType.Attack, dragon.Attack - attack);
        RefreshBaseProperty();
        Manager.Cheer();
        this.ShowEffect(_lvlupEffect, _lvlupEffectTime, _effectTimer);
    }
}
