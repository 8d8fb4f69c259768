using NetMsg.Dragon;
using NetMsg.Equip;

namespace Kelvarin.Game;

/// <summary>A piece of equipment in the list. Its page, which unfolds while it is selected, holds its buttons.</summary>
public sealed partial class EquipItem : TabItem, IRecyclable
{
    [Stored] SceneObject _selectedObj, _equipSignObj, _fullLevelObj, _upgradeAnimObj;

    /// <summary>Covers the icon while an upgrade is unanswered.</summary>
    [Stored] SceneObject _upgradeSignObj;

    [Stored] Image _equipIcon;
    [Stored] Label _equipLvText, _equipNameText, _equipDesText, _attackText, _propertyText;
    [Stored] Label _materialsCount, _coinCountText, _getMaterialsCountText;

    /// <summary>Whether the shown dragon wears this piece.</summary>
    public bool IsEquiped { get; private set; }

    public EquipInfo EquipInfo { get; private set; } = null!;

    ButtonPanel Buttons => (ButtonPanel)Widget;
    static BreedManager Manager => BreedManager.Instance;
    static StringCfg Strings => Manager.StringCfgs;

    public void Initialize(EquipPanel panel) => Buttons.Init(panel);

    public void Display(EquipInfo equipInfo, bool isEquiped)
    {
        (EquipInfo, IsEquiped) = (equipInfo, isEquiped);
        var cfg = Manager.EquipCfgs[equipInfo.CfgId];
        _equipNameText.Text = cfg.Name;
        _equipDesText.Text = cfg.Description;
        _equipIcon.Sprite = cfg.Icon.LoadSprite(Manager.AssetRoot);
        RefreshMutable();
    }

    /// <summary>Shows what changes with the piece's level, the material in stock and who wears it.</summary>
    public void RefreshMutable()
    {
        RefreshMainAttr(EquipInfo);
        RefreshEquipAttr(EquipInfo);
        RefreshLevelInfo(EquipInfo);
        RefreshEquipState(IsEquiped);
    }

    public void RefreshMainAttr(EquipInfo equipInfo) =>
        _attackText.Text = Manager.EquipCfgs[equipInfo.CfgId].AddPropertyType == AddPropertyType.Attack
            ? string.Format(Strings.BreedAddAttack, equipInfo.Attack)
            : string.Format(Strings.BreedAddHp, equipInfo.Health);

    /// <summary>Names the first element that the piece defends against, if any.</summary>
    public void RefreshEquipAttr(EquipInfo equipInfo)
    {
        _propertyText.Text = "";
        foreach (var element in Enum.GetValues<DragonAttribute>())
        {
            int defence = GetEquipElementDef(element, equipInfo);
            if (defence < 1) continue;
            _propertyText.Text = string.Format(Strings.BreedProperty, Manager.DragonShareCfg.PropertyText[(int)element], defence);
            _propertyText.Color = Manager.DragonShareCfg.PropertyTextColor[(int)element];
            return;
        }
    }

    public static int GetEquipElementDef(DragonAttribute type, EquipInfo equipInfo) => type switch
    {
        DragonAttribute.Ice => equipInfo.IceDef,
        DragonAttribute.Fire => equipInfo.FireDef,
        DragonAttribute.Storm => equipInfo.StormDef,
        _ => equipInfo.PoisonDef,
    };

    public void RefreshLevelInfo(EquipInfo equipInfo)
    {
        var (bag, cost) = (Player.Current.Equip, Manager.EquipCostCfgs[equipInfo.Level]!);
        bool isFull = equipInfo.Level >= Manager.EquipCfgs.FullLevel;
        _equipLvText.Text = string.Format(Strings.EquipLv, equipInfo.Level);
        _getMaterialsCountText.Text = $"+{cost.ResolveCount}";
        _coinCountText.Text = $"-{cost.UpgradeGold}";
        string materials = bag.Materials >= cost.UpgradeMatCount ? Strings.EquipMaterials : Strings.EquipMaterialsShort;
        _materialsCount.Text = string.Format(materials, cost.UpgradeMatCount, bag.Materials);
        _materialsCount.Object.Parent!.IsActive = !isFull;
        _fullLevelObj.IsActive = isFull;
        bool isUpgrading = bag.IsUpgrading(equipInfo.EquipId);
        if (isUpgrading && !_upgradeSignObj.IsActive) WaitSync.FadeInLate(_upgradeSignObj);
        _upgradeSignObj.IsActive = isUpgrading;
        Buttons.Show(ButtonPanel.ButtonType.Upgrade, !isFull);
    }

    public void RefreshEquipState(bool isEquiped)
    {
        IsEquiped = isEquiped;
        _equipSignObj.IsActive = isEquiped;
        Buttons.RefreshEquipStatus(isEquiped);
    }

    public void PlayUpgradeAnim()
    {
        _upgradeAnimObj.IsActive = false;
        _upgradeAnimObj.IsActive = true;
    }

    public void DisplaySelectedState(bool isSelected) => _selectedObj.IsActive = isSelected;

    public void Recycle()
    {
        DisplaySelectedState(false);
        Buttons.Hide();
        _upgradeAnimObj.IsActive = false;
        Object.IsActive = false;
    }

    public void Dispose() => Object.Destroy();
}
