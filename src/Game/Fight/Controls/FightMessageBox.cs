namespace Kelvarin.Game.Fight;

/// <summary>Explains the joystick, page by page.</summary>
public sealed partial class FightMessageBox : Widget
{
    [Stored] RadioGroup _joyOpenExplain;
    [Stored] MutexShowItem[] _explainContents = [];

    /// <summary>Ticked, the explanation doesn't come again.</summary>
    [Stored] Toggle _notPopToggle;
    [Stored] Button _nextBtn, _cancelBtn, _confirmBtn;

    readonly Queue<MutexShowItem> _explainQue = [];
    Action? _onConfirm, _onCancel;

    public void DisplayJoyOpenExplain(Action onCancel)
    {
        Show();
        _explainQue.Clear();
        _notPopToggle.SetWithoutNotify(false);
        foreach (var page in _explainContents)
        {
            page.Hide();
            _explainQue.Enqueue(page);
        }
        ShowNext();
        (_onConfirm, _onCancel) = (() => Player.Current.Persistent.OpenJoyStickHint = !_notPopToggle.IsOn, onCancel);
    }

    protected override void OnCreate()
    {
        _nextBtn.Clicked.Add(ShowNext);
        _confirmBtn.Clicked.Add(() => Close(_onConfirm));
        _cancelBtn.Clicked.Add(() => Close(_onCancel));
    }

    void ShowNext()
    {
        if (_explainQue.TryDequeue(out var page)) _joyOpenExplain.NotifySelected(page);
        _nextBtn.Object.IsActive = _explainQue.Count > 0;
        _confirmBtn.Object.IsActive = _explainQue.Count == 0;
    }

    void Close(Action? action)
    {
        Hide();
        (_onConfirm, _onCancel) = (null, null);
        action?.Invoke();
    }
}
