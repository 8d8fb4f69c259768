namespace Kelvarin.Game;

/// <summary>Warns that a match without stamina gives no rewards.</summary>
public sealed partial class PowerCostMessagePanel : Widget
{
    [Stored] Button _confirmBtn, _cancelBtn;

    Action? _onCancel;

    protected override void OnCreate()
    {
        _confirmBtn.Clicked.Add(Hide);
        _cancelBtn.Clicked.Add(OnCancelClick);
    }

    /// <param name="action">Runs if the player cancels.</param>
    public void Display(Action action)
    {
        _onCancel = action;
        Show();
    }

    void OnCancelClick()
    {
        _onCancel?.Invoke();
        Hide();
    }
}
