using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>An on/off control. In a group, switching one on switches the others off.</summary>
public partial class Toggle : Selectable, IPointerClick
{
    bool _isOn;

    /// <summary>The check mark, shown while the toggle is on.</summary>
    [Stored] public Graphic? Graphic { get; set => Change(ref field, value); }

    /// <summary>Whether the check mark fades instead of switching instantly.</summary>
    [Stored] public bool FadesMark { get; set; } = true;

    /// <summary>A handle that slides to the left when off and to the right when on.</summary>
    [Stored] public RectTransform? HandleRect { get; set => Change(ref field, value); }

    /// <summary>The caption's colour while the toggle is on; null keeps its own.</summary>
    [Stored] public Color? OnCaptionColor { get; set; }

    private protected override Color? CaptionColor => _isOn ? OnCaptionColor : base.CaptionColor;

    /// <summary>The toggle's group, which can change at any time. Joining while on switches the others off.</summary>
    [Stored]
    public ToggleGroup? Group
    {
        get => field.Live();
        set
        {
            if (field == value) return;
            field.Live()?.Remove(this);
            field = value;
            value?.Add(this);
        }
    }

    /// <summary>Raises <see cref="ValueChanged"/> only when it changes.</summary>
    [Stored] public bool IsOn { get => _isOn; set => Set(value, notify: true); }

    public Signal<bool> ValueChanged { get; } = new();

    public void SetWithoutNotify(bool isOn) => Set(isOn, notify: false);

    public virtual void OnPointerClick(PointerEvent e)
    {
        if (!IsInteractable || _isOn && Group is { AllowSwitchOff: false }) return;
        // The second half of a double click would undo the first.
        World.Part<PointerEvents>().EndClick();
        IsOn = !_isOn;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        ShowMark(atOnce: true);
    }

    protected override void OnDestroy() => Group = null;

    void Set(bool isOn, bool notify)
    {
        if (_isOn == isOn) return;
        _isOn = isOn;
        if (isOn) Group?.SwitchOthersOff(this, notify);
        if (IsRunning) ShowMark(atOnce: false);
        if (notify) ValueChanged.Invoke(isOn);
    }

    void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsRunning) ShowMark(atOnce: true);
    }

    void ShowMark(bool atOnce)
    {
        var fades = World.Part<ControlFades>();
        float seconds = atOnce || !FadesMark ? 0 : Colors.FadeDuration;
        if (Graphic.Live() is { } mark) fades.Tint(mark, mark.Tint.WithAlpha(_isOn ? 1 : 0), seconds);
        if (Caption.Live() is { } caption) caption.StateColor = CaptionColor;
        if (HandleRect.Live() is { } handle) fades.Slide(handle, _isOn ? 1 : 0, seconds);
    }
}
