using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A control for choosing a number in a range by dragging.</summary>
public partial class Slider : Selectable, IBeginDrag, IDrag, IEndDrag
{
    float _value, _min, _max = 1, _grip, _before;

    /// <summary>Content can give the value as a share of the range; it counts until the slider runs.</summary>
    [Stored, StoredName(nameof(NormalizedValue))] float? _startShare;

    ForwardedDrag _forwardedDrag;

    /// <summary>Stretched along the track up to the value; a filled image gets its fill amount set instead.</summary>
    [Stored] public RectTransform? FillRect { get; set => Change(ref field, value); }

    [Stored] public RectTransform? HandleRect { get; set => Change(ref field, value); }
    [Stored] public Direction Direction { get; set => Change(ref field, value); }
    [Stored] public float MinValue { get => _min; set => Change(ref _min, value); }
    [Stored] public float MaxValue { get => _max; set => Change(ref _max, value); }
    [Stored] public bool WholeNumbers { get; set => Change(ref field, value); }

    /// <summary>The value, clamped to the range. Raises <see cref="ValueChanged"/> only when it changes.</summary>
    [Stored]
    public float Value
    {
        get => Fit(_startShare is { } share ? _min + (_max - _min) * share : _value);
        set => Set(value, notify: true);
    }

    /// <summary>The value mapped to the range 0 to 1.</summary>
    public float NormalizedValue
    {
        get => _max > _min ? (Value - _min) / (_max - _min) : 0;
        set => Value = _min + (_max - _min) * value;
    }

    public Signal<float> ValueChanged { get; } = new();

    public void SetWithoutNotify(float value) => Set(value, notify: false);

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsInteractable) return;
        _before = Value;
        // A press on the handle keeps its offset; a press elsewhere on the track makes it jump there.
        bool onHandle = HandleRect.Live()?.ContainsScreenPoint(e.Position) == true;
        _grip = onHandle ? NormalizedValue - (Find(e) ?? NormalizedValue) : 0;
        if (!onHandle) OnDrag(e);
    }

    public virtual void OnBeginDrag(PointerEvent e)
    {
        // A drag across the slider scrolls the parent and leaves the value alone.
        if (_forwardedDrag.Begin(this, e, isMine: e.IsHorizontal != HandleTrack.IsVertical(Direction)) && IsInteractable)
            Value = _before;
    }

    public virtual void OnEndDrag(PointerEvent e) => _forwardedDrag.End(this, e);

    public virtual void OnDrag(PointerEvent e)
    {
        if (!_forwardedDrag.Move(this, e) && IsInteractable && Find(e) is { } share) NormalizedValue = Math.Clamp(share + _grip, 0, 1);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (_startShare is not null) (_value, _startShare) = (Value, null);
        Show();
    }

    protected override void OnDisable()
    {
        _forwardedDrag.Leave();
        base.OnDisable();
    }

    float? Find(PointerEvent e) =>
        (HandleRect.Live() ?? FillRect.Live()) is { } part ? HandleTrack.Find(part, Direction, e.Position) : null;

    void Set(float value, bool notify)
    {
        float before = Value;
        _startShare = null;
        _value = float.IsFinite(value) ? value : _min;
        // Don't clamp while stored members are being set: the range may not be known yet.
        if (IsAwake) _value = Fit(_value);
        if (Value == before) return;
        Show();
        if (notify) ValueChanged.Invoke(Value);
    }

    float Fit(float value)
    {
        value = Math.Max(_min, Math.Min(value, _max));
        return WholeNumbers ? MathF.Round(value) : value;
    }

    void Show()
    {
        float share = NormalizedValue;
        if (HandleRect.Live() is { } handle) HandleTrack.Anchor(handle, Direction, share, share);
        if (FillRect.Live() is not { } fill) return;
        if (fill.Object.Get<Image>() is { Type: ImageType.Filled } image) image.FillAmount = share;
        else HandleTrack.Anchor(fill, Direction, 0, share);
    }

    void Change<T>(ref T field, T value)
    {
        field = value;
        if (IsAwake) Show();
    }
}
