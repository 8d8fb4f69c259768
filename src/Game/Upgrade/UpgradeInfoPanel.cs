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

    public async void OnUpgradeClick()
    {
        // A double tap must not buy two levels.
        if (_manager.UpgradeAnimation.IsCharging) return;
        if (_manager.NextStep is not { } step || Player.Current.DataExp < step.ExpDataCost) return;

        Player.Current.AppSets.UpgradeSystemLevel(step.ExpDataCost);
        Refresh();
        _manager.UpgradeTree.RefreshNextLvlText();
        _manager.UpgradeAnimation.Play();

        // The story goes on even if the window closes, and for this level even if another upgrade follows meanwhile.
        int level = _manager.Level;
        if (Helper.getCfg<ChatProcessCheckCfgs>(_manager)[level] is not { } story) return;
        if (await PredicateUnlockDialogAsync(story, level)) await ActOnPredicateSuccess(story);
    }

    /// <summary>Whether all conditions of a story step hold at this phone level. A step without conditions never runs.</summary>
    public static async CoroutineTask<bool> PredicateUnlockDialogAsync(ChatProcessCheckCfg story, int level)
    {
        foreach (var check in story.Checks)
        {
            if (check is CheckSystemLevel required && required.SystemLevel != level) return false;
            if (check is CheckProcess process && !await Player.Current.Chat.IsAtAsync(process)) return false;
        }
        return story.Checks.Count > 0;
    }

    /// <summary>Moves the characters' chats on; then the first caller that the step names rings.</summary>
    public static async CoroutineTask ActOnPredicateSuccess(ChatProcessCheckCfg story)
    {
        if (await Player.Current.Chat.ApplyAsync(story) is { } call) PhoneCallInPanel.NpcCallIn(call.NpcId);
    }
}
