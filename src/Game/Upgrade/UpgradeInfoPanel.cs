namespace Kelvarin.Game;

/// <summary>The page of the level tab: progress towards the next level, and the upgrade button.</summary>
public partial class UpgradeInfoPanel : Widget
{
    [Stored] SceneObject _upgradeInfosObj;
    [Stored] Label _upgradeDesc, _processText, _buttonText;
    [Stored] Image _procesImage;
    [Stored] Button _upgradeButton;
    [Stored] UpgradeManager _manager;

    protected override void OnCreate() => _upgradeButton.Clicked.Add(OnUpgradeClick);

    protected override void OnEnable() => Refresh();

    public void Refresh()
    {
        var step = _manager.NextStep;
        int exp = Player.Current.DataExp;
        _upgradeInfosObj.IsActive = step is not null;
        _upgradeButton.Interactable = step is not null && exp >= step.ExpDataCost;
        _buttonText.Text = step is null ? _manager.UpgradeCfg.MaxLevelDesc : _manager.StrCfg.Upgrade;
        if (step is null) return;

        _upgradeDesc.Text = string.Format(_manager.StrCfg.SysUpgradeDesc, _manager.Level + 1);
        _procesImage.FillAmount = exp >= step.ExpDataCost ? 1 : (float)exp / step.ExpDataCost;
        _processText.Text = $"{exp}/{step.ExpDataCost}";
    }

    /// <summary>The server queues the calls that the new level brings.</summary>
    public void OnUpgradeClick()
    {
        // A double tap must not buy two levels.
        if (_manager.UpgradeAnimation.IsCharging) return;
        if (_manager.NextStep is not { } step || Player.Current.DataExp < step.ExpDataCost) return;

        Player.Current.AppSets.UpgradeSystemLevel(step.ExpDataCost);
        Refresh();
        _manager.UpgradeTree.RefreshNextLvlText();
        _manager.UpgradeAnimation.Play();
    }
}
