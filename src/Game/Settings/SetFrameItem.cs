namespace Kelvarin.Game;

/// <summary>One head frame with its marks: locked, in use, or with a reward to collect. A tap selects it.</summary>
public partial class SetFrameItem : Selectable
{
    const float PulseScale = 1.2f, PulseSeconds = 0.6f;

    [Stored] Image _frame;
    [Stored] SceneObject _selectObj, _lockedObj, _inUsingObj, _pickUpBtn;

    HeadFramesWidget _headFramesWidget = null!;

    /// <summary>The frame's position in <see cref="SetCfg.UsableFrames"/>.</summary>
    public int UsableIndex { get; private set; }

    public void Initialize(HeadFramesWidget widget) => _headFramesWidget = widget;

    public void Display(int usableIndex, int frameId, Sprite sprite)
    {
        var setting = Player.Current.Setting;
        bool isOwned = setting.IsFrameUnlock(frameId);

        UsableIndex = usableIndex;
        Object.Name = $"Frame{frameId}";
        _frame.Sprite = sprite;
        _frame.Object.IsActive = frameId != 0;
        _lockedObj.IsActive = !isOwned;
        SetUseState(frameId == Setting.Card.Frame);
        SetRwdState(isOwned && !setting.IsFrameRwdGeted(frameId));
    }

    public void SetUseState(bool isInUse) => _inUsingObj.IsActive = isInUse;

    /// <summary>Shows or hides the pulsing mark of a reward that waits to be collected.</summary>
    public void SetRwdState(bool isWaiting)
    {
        var mark = _pickUpBtn.Transform;
        _pickUpBtn.IsActive = isWaiting;
        mark.KillTweens();
        mark.LocalScale = Vector3.One;
        if (isWaiting) mark.ScaleTo(PulseScale, PulseSeconds).BackAndForth(-1);
    }

    public override void OnSelect(PointerEvent? e)
    {
        base.OnSelect(e);
        _selectObj.IsActive = true;
        _headFramesWidget.OnFrameItemSelected(this);
    }

    public override void OnDeselect(PointerEvent? e)
    {
        base.OnDeselect(e);
        ClearSelection();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        _pickUpBtn.Transform.KillTweens();
        // A hidden control isn't told that it has lost the selection.
        ClearSelection();
    }

    void ClearSelection()
    {
        if (!_selectObj.IsActive) return;
        _selectObj.IsActive = false;
        _headFramesWidget.OnFrameItemDeselect();
    }
}
