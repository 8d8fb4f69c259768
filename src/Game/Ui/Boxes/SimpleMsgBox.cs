namespace Kelvarin.Game;

/// <summary>
/// The shared box for warnings, questions and rewards, with fixed layouts. Awaiting a display returns the pressed button; an action runs
/// only on confirm. Opening a display over another cancels the first.
/// </summary>
[Child<TweenAnimation>(0), Child<Image>(0, 0, 0, 0), Child<Image>(0, 0, 1, 0), Child<Image>(0, 0, 1, 1), Child<Label>(0, 0, 2)]
[Child<Image>(0, 1), Child<VerticalLayoutGroup>(0, 1)]
[Child<Label>(0, 1, 0), Child<Image>(0, 1, 1), Child<Label>(0, 1, 2), Child<TextField>(0, 1, 3)]
[Child<Image>(0, 1, 1, 0), Child<Label>(0, 1, 1, 1), Child<Label>(0, 1, 1, 2), Child<Button>(0, 2, 0), Child<Button>(0, 2, 1)]
public partial class SimpleMsgBox : AssetRootWidget, IKeyLayer
{
    const float _arrowAnimTime = 1.2f, _arrowDark = 0.2f, _arrowBright = 0.6f, _arrowStep = 0.3f;
    const float _cautionAutoHideTime = 2;

    [Stored, Sound] string _rewardSound = "", _refusalSound = "", _invitationSound = "";

    readonly TimerValueRef _autoHide = new();
    readonly List<Tween> _arrowTweeners = [];
    ActionAwaiter<MessageBoxButton> _awaiter = new();
    MsgboxCfg _cfg = null!;
    Action? _confirmAction;
    bool _hidesItself;

    SceneObject _mainContent = null!, _boxTitle = null!, _arrowTitle = null!, _artTitle = null!, _btnParent = null!;
    TweenAnimation _popupAnim = null!;
    Image _arrowMiddArt = null!, _artTitleFirst = null!, _artTitleSecond = null!, _boxBkg = null!, _mainImg = null!, _subImg = null!;
    VerticalLayoutGroup _boxLayout = null!;
    Label _textTitle = null!, _upperText = null!, _numText = null!, _numLeftText = null!,
        _loweText = null!, _cancelText = null!, _confirmText = null!;
    TextField _codeInput = null!;
    Button _cancelBtn = null!, _confirmBtn = null!;
    Sprite? _cancelDefaultSprite;

    public static SimpleMsgBox Instance => CanvasHelper.Popup<SimpleMsgBox>(static box => box.Initialize());

    /// <summary>An invitation comes unasked: the Enter that sends a line or confirms a name must not accept it.</summary>
    public Action? EnterAction => _lastShowType == MsgboxType.BeInvitedMatch ? null : KeyFocus.DefaultAction(Object);

    void Initialize()
    {
        _cfg = Helper.getCfg<MsgboxCfg>(this);
        _mainContent = Object.Child(0);
        _popupAnim = _mainContent.Get<TweenAnimation>()!;

        _boxTitle = _mainContent.Child(0);
        _arrowTitle = _boxTitle.Child(0);
        _artTitle = _boxTitle.Child(1);
        _textTitle = _boxTitle.GetChildComponent<Label>(2)!;
        _arrowMiddArt = _arrowTitle.GetChildComponent<Image>(_arrowTitle.ChildCount - 1)!;
        _artTitleFirst = _artTitle.GetChildComponent<Image>(0)!;
        _artTitleSecond = _artTitle.GetChildComponent<Image>(1)!;

        _boxBkg = _mainContent.GetChildComponent<Image>(1)!;
        _boxLayout = _boxBkg.Get<VerticalLayoutGroup>()!;
        _upperText = _boxBkg.GetChildComponent<Label>(0)!;
        _mainImg = _boxBkg.GetChildComponent<Image>(1)!;
        _subImg = _mainImg.GetChildComponent<Image>(0)!;
        _numText = _mainImg.GetChildComponent<Label>(1)!;
        _numLeftText = _mainImg.GetChildComponent<Label>(2)!;
        _loweText = _boxBkg.GetChildComponent<Label>(2)!;
        _codeInput = _boxBkg.GetChildComponent<TextField>(3)!;

        _btnParent = _mainContent.Child(2);
        _cancelBtn = _btnParent.GetChildComponent<Button>(0)!;
        _confirmBtn = _btnParent.GetChildComponent<Button>(1)!;
        _cancelText = _cancelBtn.Object.GetInChildren<Label>()!;
        _confirmText = _confirmBtn.Object.GetInChildren<Label>()!;
        _cancelDefaultSprite = _cancelBtn.Get<Image>()!.Sprite;
        _cancelBtn.Clicked.Add(OnCancelClick);
        _confirmBtn.Clicked.Add(OnConfirmClick);

        for (int i = 0; i < _arrowTitle.ChildCount - 1; i++) _arrowTweeners.Add(Pulse(_arrowTitle.GetChildComponent<Image>(i)!, i));
    }

    /// <summary>The arrows light up one after the other.</summary>
    static Tween Pulse(Image arrow, int index)
    {
        const float round = _arrowAnimTime * 2;
        arrow.Color = Color.White with { A = _arrowDark };
        float start = _arrowAnimTime / 2 - index * _arrowStep;
        return arrow.FadeTo(_arrowBright, _arrowAnimTime).Ease(Ease.Linear).BackAndForth().KeepAlive().Pause()
            .GoTo(start - MathF.Floor(start / round) * round);
    }

    /// <summary>Opens the box in this layout for a new question.</summary>
    /// <param name="popFrom">The scale from which it grows.</param>
    /// <param name="sound">Replaces the layout's own sound.</param>
    void Open(MsgboxType type, Action? confirmAction = null, float popFrom = 0.92f, string? sound = null)
    {
        _confirmAction = null;
        _awaiter.Invoke(MessageBoxButton.Cancel);
        // The cancelled display's continuation may have opened another, which is never shown and must not get this answer.
        _awaiter = new();
        // A button that is just being pressed belongs to the former display.
        World.Part<PointerEvents>().CancelPresses(Object);
        _hidesItself = false;
        _autoHide.Stop();
        Object.MoveToFront();
        Show();
        ChangeSytle(type);
        _mainContent.Transform.LocalScale = new(popFrom, popFrom, 1);
        _popupAnim.Restart(fromHere: true);
        _confirmAction = confirmAction;
        sound ??= SoundOf(type);
        if (sound != "") AudioManager.PlayNoWait(AudioChannelType.Foreground, sound);
    }

    void OnConfirmClick()
    {
        (var action, _confirmAction) = (_confirmAction, null);
        Hide();
        _awaiter.Invoke(MessageBoxButton.Ok);
        action?.Invoke();
    }

    /// <summary>
    /// Closes a question that is settled elsewhere; whoever awaits it gets no answer. Returns whether the player was looking at it: another
    /// question may have taken its place, or a call may cover it.
    /// </summary>
    public static bool Withdraw(MsgboxType question)
    {
        if (CanvasHelper.Existing<SimpleMsgBox>() is not { Object.IsActive: true } box || box._lastShowType != question) return false;
        bool wasOnTop = box.World.Part<KeyFocus>().Top == box;
        (box._awaiter, box._confirmAction) = (new(), null);
        box.Hide();
        return wasOnTop;
    }

    /// <summary>The box while it merely tells the player something; otherwise null.</summary>
    public static SimpleMsgBox? Notice =>
        CanvasHelper.Existing<SimpleMsgBox>() is { Object.IsActive: true, _lastShowType: MsgboxType.ChatCaution } box ? box : null;

    void OnCancelClick()
    {
        _confirmAction = null;
        Hide();
        _awaiter.Invoke(MessageBoxButton.Cancel);
    }

    /// <summary>Starts the auto-hide timer once the box is visible; it may be waiting for the next scene's canvas.</summary>
    void HideSoon()
    {
        if (_hidesItself && Object.IsActiveInTree) this.AddTimer(_cautionAutoHideTime, OnCancelClick, valueRef: _autoHide);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        MakeRoom();
        HideSoon();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _autoHide.Stop();
        foreach (var arrow in _arrowTweeners) arrow.Pause();
    }
}
