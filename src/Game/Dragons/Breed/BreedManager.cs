using NetMsg.Dragon;
using NetMsg.Equip;
using NetMsg.Wallpaper;

namespace Kelvarin.Game;

/// <summary>
/// The window of the scene "breed", in which a dragon is cared for. Its panels reach the dragon and the tables through it.
/// </summary>
public sealed partial class BreedManager : AssetRepeaterWindow, IMessageListener
{
    public enum PanelType { Property, Food, Equipment }

    static readonly WorldLocal<BreedManager?> _instance = new();

    [Stored] public Button SwitchToLeftBnt, SwitchToRightBnt, FoodBt, RetureBt;
    [Stored] public SceneObject EquipObj;
    [Stored] public PropertyItem HpPro;
    [Stored] public PropertyPanel PropertyPanel;
    [Stored] public FoodPanel FoodPanel;
    [Stored] public EquipPanel EquipPanel;
    [Stored] public BreedMessageBox MessageBox;
    [Stored] Transform _titleTransform, _propertyValueTransform;
    [Stored] Button _changeNameBtn;
    [Stored] TextField _changeNameInput;
    [Stored] Image _dragonAttrImage, _addEquipImage, _equipImage;
    [Stored] Label _equipLvlText, _equipNameText, _equipBtnDesc;

    RisingGains _gains = null!;
    PanelType _currenPanelType;

    /// <summary>The open window; throws outside its scene.</summary>
    public static BreedManager Instance => _instance.Value.Live() ?? throw new InvalidOperationException("the dragon's app is not open");

    /// <summary>The dragon that is shown; set it before the scene loads.</summary>
    public static int DragonId { get => _dragonId.Value; set => _dragonId.Value = value; }
    static readonly WorldLocal<int> _dragonId = new();

    /// <summary>The shown dragon. No control that needs it is visible before it has loaded.</summary>
    public Dragon DragonInfo { get; private set; } = null!;

    /// <summary>Set while a reply is awaited that leaving the scene would lose.</summary>
    public bool IgnoresBackKey { get; set; }

    public override Action? BackAction => IgnoresBackKey ? null : _changeNameInput.CancelAction ?? base.BackAction;
    public override bool IsIdle => false;
    public ModuleEnum ModuleEnum => ModuleEnum.Wallpaper | ModuleEnum.Dragon | ModuleEnum.Equip;

    public DragonShareCfg DragonShareCfg => Helper.getCfg<DragonShareCfg>(AssetRoot);
    public DragonCfgs DragonCfg => Helper.getCfg<DragonCfgs>(AssetRoot);
    public EquipCfgs EquipCfgs => Helper.getCfg<EquipCfgs>(AssetRoot);
    public EquipCostCfgs EquipCostCfgs => Helper.getCfg<EquipCostCfgs>(AssetRoot);
    public CardCfgs CardCfgs => Helper.getCfg<CardCfgs>(AssetRoot);
    public DragonExpCfgs DragonExpCfgs => Helper.getCfg<DragonExpCfgs>(AssetRoot);
    public FoodCfgs FoodCfgs => Helper.getCfg<FoodCfgs>(AssetRoot);
    public StringCfg StringCfgs => Helper.getCfg<StringCfg>(AssetRoot);
    public CharacterCfgs SkillConfigs => Helper.getCfg<CharacterCfgs>(AssetRoot);
    public DragonBreedCfg BreedCfg => Helper.getCfg<DragonBreedCfg>(AssetRoot);

    public string DragonName => DragonInfo.DisplayName;

    /// <summary>
    /// While true, the server's dragon is already stronger than this one, so feeding or evolving would give other results.
    /// </summary>
    public bool IsWornPieceUpgrading => DragonInfo.Equip is { } piece && Player.Current.Equip.IsUpgrading(piece.EquipId);

    /// <summary>Setting it arranges the title, the arrows and the stage for that panel.</summary>
    public PanelType CurrentPanelType
    {
        get => _currenPanelType;
        set
        {
            _currenPanelType = value;
            RefreshTitle();
            RefreshSwitchArrows();
            RefreshBackground();
        }
    }

    static List<Dragon> OwnedDragons => [.. Player.Current.Dragons.DragonDict.Values];

    protected override void OnCreate()
    {
        _gains = new(this, _propertyValueTransform.Object);
        HudongBt.Clicked.Add(Pet);
        RetureBt.Clicked.Add(FrameStack.Backrack);
        SwitchToLeftBnt.Clicked.Add(() => SwitchDragon(-1));
        SwitchToRightBnt.Clicked.Add(() => SwitchDragon(1));
        UninstallBt.Clicked.Add(OnUninstallClick);
        EquipObj.Get<Button>()!.Clicked.Add(EquipPanel.Show);
        FoodBt.Clicked.Add(FoodPanel.OnFoodButtonClick);
        _changeNameBtn.Clicked.Add(_changeNameInput.Select);
        _changeNameInput.EndEdit.Add(Rename);
    }

    protected override void OnWake() => _instance.Value = this;

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Player.Instance is not null) Open();
    }

    async void Open()
    {
        AudioManager.PlayNoWait(AudioChannelType.Background, BreedCfg.BackgroundMusic, isLoop: true);
        var dragons = Player.Current.Dragons;
        await dragons.CheckDragonSynchronized().While(this);
        // The rest of the scene wakes after this window.
        await AwaiterHelper.Yield;
        if (IsDestroyed || Player.Instance is null) return;
        if (dragons.GetDragon(DragonId) is null)
        {
            LoadScene.Load(LoadScene.MainScene);
            FlyTip.Refuse(StringCfgs.DragonIsGone);
            return;
        }
        Refresh();
        _titleTransform.Object.IsActive = true;
        HudongBt.Object.IsActive = true;
        PropertyPanel.Show();
        DragonAnimator?.PlayInteractAnimation();
    }

    public override void OnPause() => PropertyPanel.Hide();
    public override void OnResume() => PropertyPanel.Show();

    public override void OnBackrack()
    {
        RemoveModel();
        LoadScene.Load(LoadScene.MainScene);
    }

    /// <summary>Shows what the server changes meanwhile: the wallpaper's bonus, a new day's healing, an upgraded piece.</summary>
    public void Dispatch(ModuleEnum setTag, uint messageTag, IUnPackable message)
    {
        if (message is not (ApplyWallpaperEffectP or GetDragonsP or UpgradeP) || DragonInfo is null) return;
        RefreshEquipBox();
        PropertyPanel.RefreshAllProperty();
    }

    /// <summary>Looks up <see cref="DragonId"/> again and shows everything about it.</summary>
    public void Refresh()
    {
        DragonInfo = Player.Current.Dragons.GetDragon(DragonId) ?? DragonInfo;
        RefreshSwitchArrows();
        RefreshDragonModel();
        RefreshEquipBox();
        PropertyPanel.Refresh();
    }

    public void OnEvolveComplete()
    {
        RefreshDragonModel();
        RefreshEquipBox();
    }

    public void RefreshEquipBox()
    {
        var piece = DragonInfo.IsEquiped() ? DragonInfo.Equip : null;
        _addEquipImage.Object.IsActive = piece is null;
        _equipBtnDesc.Object.IsActive = piece is null;
        _equipImage.Object.IsActive = piece is not null;
        _equipLvlText.Text = piece is null ? "" : string.Format(StringCfgs.EquipLv, piece.Level);
        _equipNameText.Text = piece is null ? "" : EquipCfgs[piece.CfgId].Name;
        if (piece is not null) _equipImage.Sprite = EquipCfgs[piece.CfgId].Icon.LoadSprite(AssetRoot);
    }

    /// <inheritdoc cref="RisingGains.Show(PropertyType, int, string)"/>
    public void ShowPropertyValueItem(PropertyType type, int amount, string unit = "") => _gains.Show(type, amount, unit);

    /// <inheritdoc cref="RisingGains.Show(PropertyType, string)"/>
    public void ShowPropertyValueItem(PropertyType type, string text) => _gains.Show(type, text);

    public void SetPageName(string pageName) => _changeNameInput.SetWithoutNotify(pageName);

    void RefreshTitle()
    {
        bool isName = _currenPanelType == PanelType.Property;
        _changeNameInput.Interactable = isName;
        _changeNameInput.CharacterLimit = isName ? BreedCfg.NameLengthLimit : int.MaxValue;
        _changeNameBtn.Object.IsActive = isName;
        _dragonAttrImage.Object.IsActive = isName;
        SetPageName(_currenPanelType switch
        {
            PanelType.Food => StringCfgs.FoodPageName,
            PanelType.Equipment => StringCfgs.EquipPageName,
            _ => DragonName,
        });
    }

    void Rename(string text)
    {
        if (_currenPanelType != PanelType.Property) return;
        string name = BreedCfg.CleanName(text).SensitiveFilter();
        // An untouched field must not turn the kind's name into a given one, which would outlast the evolution.
        if (name != "" && name != DragonName)
        {
            Player.Current.Dragons.ChangeName(DragonInfo.Id, name);
            DragonAnimator.Live()?.PlayInteractAnimation();
        }
        SetPageName(DragonName);
    }

    void RefreshSwitchArrows()
    {
        var dragons = OwnedDragons;
        int position = _currenPanelType == PanelType.Property ? dragons.FindIndex(dragon => dragon.Id == DragonId) : -1;
        SwitchToLeftBnt.Object.IsActive = position > 0;
        SwitchToRightBnt.Object.IsActive = position >= 0 && position < dragons.Count - 1;
    }

    void SwitchDragon(int direction)
    {
        var dragons = OwnedDragons;
        int position = dragons.FindIndex(dragon => dragon.Id == DragonId);
        if (dragons.ElementAtOrDefault(position + direction) is not { } next) return;
        DragonId = next.Id;
        ClearEffects();
        Refresh();
        Arrive();
    }

    /// <summary>Ends all that still floats or sparkles for the previous dragon.</summary>
    void ClearEffects()
    {
        _gains.Clear();
        _fighterHint.IsActive = _petEffect.Object.IsActive = false;
        PropertyPanel.EndLevelUpEffect();
    }
}
