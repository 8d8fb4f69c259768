namespace Kelvarin.Game;

/// <summary>The message box of the parallel world. Its first button leaves, its second one only closes the box.</summary>
public partial class ParalleWorldMessageBox : Widget, IKeyLayer
{
    [Stored] Label _title;
    [Stored] RadioGroup _radioGroup;
    [Stored, Child<Label>(0), Child<Label>(1)] MutexShowItem _popStarItem;
    [Stored, Child<Button>(0), Child<Button>(1)] Transform _btnParents;

    Label _popStarRule = null!, _popStarRwdHint = null!;
    Action? _confirmAction, _cancelAction;

    protected override void OnCreate()
    {
        _popStarRule = _popStarItem.Object.GetChildComponent<Label>(0)!;
        _popStarRwdHint = _popStarItem.Object.GetChildComponent<Label>(1)!;
        _btnParents.Object.GetChildComponent<Button>(0)!.Clicked.Add(OnCancelBtnClick);
        _btnParents.Object.GetChildComponent<Button>(1)!.Clicked.Add(OnConfirmBtnClick);
    }

    /// <summary>Shows the star game's rules and asks whether to leave it.</summary>
    public void DisplayPopStarBack(Action cancelAction)
    {
        Show();
        _cancelAction = cancelAction;
        var cfg = Helper.getCfg<PopStarCfg>(AssetRoot);
        (_title.Text, _popStarRule.Text) = (cfg.PopupTitle, cfg.RuleContent);
        _popStarRwdHint.Text = string.Format(cfg.RewardHintFmt, cfg.RewardLevel, cfg.RewardNum);
        _radioGroup.NotifySelected(_popStarItem);
    }

    void OnCancelBtnClick() => Close(ref _cancelAction);

    void OnConfirmBtnClick() => Close(ref _confirmAction);

    void Close(ref Action? pressed)
    {
        Hide();
        var action = pressed;
        pressed = null;
        action?.Invoke();
    }
}
