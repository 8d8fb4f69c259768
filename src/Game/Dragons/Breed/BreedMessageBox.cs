namespace Kelvarin.Game;

public enum BreedMessageType { Normal, Equip, Uninstall, Evolve }

/// <summary>The dragon app's confirmation box, with one layout for each <see cref="BreedMessageType"/>.</summary>
public sealed partial class BreedMessageBox : BreedOverlay, IPointerClick
{
    [Stored] public Button SureBt, CancelBt;
    [Stored] public SceneObject[] MutexObjs = [];
    [Stored] Label _titleText, _messageText, _materialCount, _dataCount, _maxDataCount, _maxHappyExp, _evolveDesc;
    [Stored] Image _evolveIcon;

    readonly ActionAwaiter<MessageBoxButton> _awaiter = new();
    Action? _action;
    BreedMessageType _type;

    protected override void OnCreate()
    {
        SureBt.Clicked.Add(() => Close(MessageBoxButton.Ok));
        CancelBt.Clicked.Add(() => Close(MessageBoxButton.Cancel));
    }

    /// <param name="action">Runs if the player confirms.</param>
    public void Show(BreedMessageType type, int count, Action? action)
    {
        _action = action;
        ChangeType(type, count);
    }

    public void Show(string msg)
    {
        _messageText.Text = msg;
        ChangeType(BreedMessageType.Normal, 0);
    }

    public ActionAwaiter<MessageBoxButton> ShowEvole()
    {
        ChangeType(BreedMessageType.Evolve, 0);
        return _awaiter;
    }

    /// <param name="count">The material or data experience on offer.</param>
    public void ChangeType(BreedMessageType type, int count)
    {
        var window = BreedManager.Instance;
        _type = type;
        Show();
        for (int i = 0; i < MutexObjs.Length; i++) MutexObjs[i].IsActive = i == (int)type;
        CancelBt.Object.IsActive = type != BreedMessageType.Normal;
        switch (type)
        {
            case BreedMessageType.Normal:
                _titleText.Text = window.StringCfgs.Tip;
                break;
            case BreedMessageType.Equip:
                _titleText.Text = window.StringCfgs.Reuse;
                _materialCount.Text = $"+{count}";
                break;
            case BreedMessageType.Uninstall:
                _titleText.Text = window.StringCfgs.Uninstall;
                _dataCount.Text = $"+{count}";
                _maxHappyExp.Text = $"{Dragon.MaxPropertyValue}";
                _maxDataCount.Text = $"{BreedManager.GetUninstallDatas(Dragon.MaxPropertyValue)}";
                break;
            case BreedMessageType.Evolve:
                _titleText.Text = window.StringCfgs.Evolve;
                _evolveIcon.Sprite = window.DragonInfo.Cfg.CurThemeAppIcon.LoadSprite(AssetRoot);
                _evolveDesc.Text = string.Format(window.BreedCfg.ConfirmEvolveFmt, window.DragonName);
                break;
        }
    }

    public void OnPointerClick(PointerEvent e)
    {
        if (_type == BreedMessageType.Normal) Hide();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _action = null;
    }

    void Close(MessageBoxButton answer)
    {
        var action = _action;
        // Hiding unblocks the back key, so it comes first: what follows the answer may block the key again.
        Hide();
        _awaiter.Invoke(answer);
        if (answer == MessageBoxButton.Ok) action?.Invoke();
    }
}
