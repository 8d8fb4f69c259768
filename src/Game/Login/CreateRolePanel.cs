namespace Script.UI.Login.Register;

/// <summary>Role creation: the screen goes dark, then questions lead to choosing a name. Each instance creates one role.</summary>
public partial class CreateRolePanel : RadioGroup, IRadioItemable
{
    [Stored] ClosedownFlash _closedownPanel;
    [Stored] CreateRoleChose _qAPanel;

    static SceneObject? Background => AccountLogin.Instance?.Background.Live();

    public override void Hide()
    {
        base.Hide();
        if (Background is { } background) background.IsActive = true;
    }

    public void Display(string account)
    {
        _closedownPanel.onPlayEnd = () =>
        {
            // The room was seen until the screen went dark.
            if (Background is { } background) background.IsActive = false;
            _qAPanel.Refresh(account);
            NotifySelected(_qAPanel);
        };
        NotifySelected(_closedownPanel);
    }

    void IRadioItemable.OnSelected() => Show();

    void IRadioItemable.OnUnSelected()
    {
        Hide();
        Object.Destroy();
    }
}
