/*
 * Fills one box for two kinds of prop: both get name, icon and description, and only a weapon gets
 * damage and ammunition count, which need a further look into the actor table.
 */
namespace Script.UI.BabelTowers;

/// <summary>Describes the weapon or ornament that the action key would pick up.</summary>
public sealed partial class PropInfoBox : AssetNodeWidget
{
    [Stored] Label _propName, _weaponAtk, _weaponDesc, _ammoCount, _ornamentsDesc;
    [Stored] Image _propIcon;
    [Stored] SceneObject _weaponInfo, _ornamentsInfo;

    public void Display(BabelPropActorCfg cfg, int ammoCount)
    {
        Object.IsActive = true;
        _propName.Text = cfg.Name;
        _propIcon.Sprite = cfg.Icon.LoadSprite(AssetRoot);
        _weaponInfo.IsActive = cfg.ProType == BabelPropActorCfg.PropType.Weapon;
        _ornamentsInfo.IsActive = cfg.ProType == BabelPropActorCfg.PropType.Ornament;
        _weaponDesc.Text = _ornamentsDesc.Text = cfg.Desc;
        if (!_weaponInfo.IsActive) return;

        var actors = Helper.getCfg<BabelActorCfgs>(AssetRoot);
        // The prop's id leads to its weapon, and the weapon's AmmoId to the ammunition that holds
        // the damage. The cast throws if that id belongs to another kind of actor.
        var ammo = (BabelAmmunitionActorCfg)actors[actors.WeaponOfProp(cfg.Id).AmmoId];
        _weaponAtk.Text = $"{ammo.NpcDamage}";
        _ammoCount.Text = $"{ammoCount}";
    }
}
