using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Shows and sets the scroll position of a view.</summary>
public partial class ScrollBar : Selectable, IDrag
{
    float _value, _size = 0.2f, _grip;

    [Stored] public RectTransform? HandleRect { get; set => Change(ref field, value); }
    [Stored] public Direction Direction { get; set => Change(ref field, value); }

    /// <summary>The position from 0 to 1. Raises <see cref="ValueChanged"/> only when it changes.</summary>
    [Stored]
    public float Value
    {
        get => NumberOfSteps > 1 ? MathF.Round(_value * (NumberOfSteps - 1)) / (NumberOfSteps - 1) : _value;
        set => Set(value, notify: true);
    }

    /// <summary>The handle's length as a fraction of the track.</summary>
    [Stored] public float Size { get => _size; set => Change(ref _size, Math.Clamp(value, 0, 1)); }

    /// <summary>The number of discrete positions; 0 or 1 means continuous.</summary>
    [Stored] public int NumberOfSteps { get; set => Change(ref field, value); }

    public Signal<float> ValueChanged { get; } = new();

    public void SetWithoutNotify(float value) => Set(value, notify: false);

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsInteractable || HandleRect.Live() is not { } handle || HandleTrack.Find(handle, Direction, e.Position) is not { } share)
            return;
        bool onHandle = handle.ContainsScreenPoint(e.Position);
        _grip = onHandle ? Value * (1 - _size) - share : -_size / 2;
        if (!onHandle) OnDrag(e);
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (!IsInteractable || _size >= 1 || HandleRect.Live() is not { } handle) return;
        if (HandleTrack.Find(handle, Direction, e.Position) is { } share) Value = (share + _grip) / (1 - _size);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    void Set(float value, bool notify)
    {
        float before = Value;
        _value = float.IsFinite(value) ? Math.Clamp(value, 0, 1) : 0;
        if (Value == before) return;
        Show();
        if (notify) ValueChanged.Invoke(Value);
    }

    void Show()
    {
        float start = Value * (1 - _size);
        if (HandleRect.Live() is { } handle) HandleTrack.Anchor(handle, Direction, start, start + _size);
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsAwake) Show();
    }
}
