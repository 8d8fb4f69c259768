using System.Numerics;

namespace Kelvarin.Engine;

// Dragging, inertia, the wheel and the elastic ends.
partial class ScrollView : IPrepareDrag, IBeginDrag, IDragFilter, IEndDrag, IWheel
{
    /// <summary>The fraction of a drag that the content follows beyond an end.</summary>
    const float Resistance = 0.55f;

    /// <summary>Below this speed, in units per second, the content stops.</summary>
    const float SlowestSpeed = 10;

    /// <summary>A press on content that moves faster than this only stops it.</summary>
    const float CatchSpeed = 200;

    const float GlideRate = 14, SpeedRate = 15;

    /// <summary>Caps the time step, so that a hitch doesn't make the content jump.</summary>
    const float MaxStep = 0.05f;

    Vector2 _speed, _dragged, _glide, _lastPosition = new(float.NaN);
    float _lastExtent = float.NaN;
    bool _isStartNear, _isEndNear;
    ForwardedDrag _forwardedDrag;

    public bool IsDragging { get; private set; }

    public virtual void OnPrepareDrag(PointerEvent e)
    {
        e.IsUsed |= _speed.LengthSquared() > CatchSpeed * CatchSpeed;
        StopMovement();
        World.Part<PointerEvents>().Bubble(Object.Parent, PointerEventKind.PrepareDrag, e);
    }

    /// <summary>Content that fits into the view doesn't move, and a drag across it is the parent's.</summary>
    bool IDragFilter.FollowsDrag(PointerEvent e)
    {
        if (!IsMine(e)) return ForwardedDrag.IsFollowed(this, e);
        var (before, after) = Hidden(e.IsHorizontal ? Axis.X : Axis.Y);
        return before + after > 1 || MovementType == MovementType.Unrestricted;
    }

    bool IsMine(PointerEvent e) => e.IsHorizontal ? Horizontal : Vertical;

    public virtual void OnBeginDrag(PointerEvent e)
    {
        if (!_forwardedDrag.Begin(this, e, IsMine(e)))
        {
            (IsDragging, _dragged, _speed, _glide) = (true, default, default, default);
            _isStartNear = _isEndNear = false;
        }
    }

    public virtual void OnDrag(PointerEvent e)
    {
        if (_forwardedDrag.Move(this, e) || !IsDragging || !Window.TryGetLocal(e.Position, out var now)
            || !Window.TryGetLocal(e.Position - e.Delta, out var before))
        {
            return;
        }
        var delta = now - before;
        if (Horizontal) Pull(Axis.X, -delta.X);
        if (Vertical) Pull(Axis.Y, delta.Y);
        _dragged += new Vector2(Horizontal ? -delta.X : 0, Vertical ? delta.Y : 0);
    }

    public virtual void OnEndDrag(PointerEvent e)
    {
        if (_forwardedDrag.End(this, e) || !IsDragging) return;
        IsDragging = false;
        DragEnded.Invoke();
    }

    public virtual void OnWheel(PointerEvent e)
    {
        // A horizontal view inside a vertical one leaves the vertical wheel to its parent.
        if (!Vertical && e.Notches.X == 0 && World.Part<PointerEvents>().Bubble(Object.Parent, PointerEventKind.Wheel, e) is not null)
            return;
        _speed = default;
        _isStartNear = _isEndNear = false;
        if (Vertical) _glide.Y -= e.Notches.Y * NotchLength;
        // Otherwise the vertical wheel also scrolls a horizontal-only view.
        if (Horizontal) _glide.X += (e.Notches.X != 0 || Vertical ? e.Notches.X : -e.Notches.Y) * NotchLength;
    }

    protected override void OnDisable()
    {
        _forwardedDrag.Leave();
        IsDragging = _isStartNear = _isEndNear = false;
        StopMovement();
    }

    protected override void OnLateFrame()
    {
        float seconds = Math.Min(World.Clock.UnscaledDelta, MaxStep);
        if (seconds > 0)
        {
            if (Horizontal) _speed.X = Move(Axis.X, _speed.X, _dragged.X, ref _glide.X, seconds);
            if (Vertical) _speed.Y = Move(Axis.Y, _speed.Y, _dragged.Y, ref _glide.Y, seconds);
            _dragged = default;
        }
        var position = NormalizedPosition;
        UpdateScrollbars(position);
        NotifyMoved(position);
        NotifyEnds();
    }

    private protected bool IsGliding => _glide != default;

    private protected virtual float NotchLength => ScrollSensitivity;

    /// <summary>Advances one axis by one frame and returns the new speed.</summary>
    float Move(Axis axis, float speed, float dragged, ref float glide, float seconds)
    {
        if (IsDragging) return speed + (dragged / seconds - speed) * (1 - MathF.Exp(-SpeedRate * seconds));

        float over = Overshoot(axis);
        if (over != 0 && MovementType == MovementType.Clamped)
        {
            Shift(axis, -over);
            (over, speed, glide) = (0, 0, 0);
        }
        if (over != 0 && MovementType == MovementType.Elastic)
        {
            glide = 0;
            return SpringBack(axis, over, speed, seconds);
        }
        if (glide != 0)
        {
            float step = MathF.Abs(glide) < 0.5f ? glide : glide * (1 - MathF.Exp(-GlideRate * seconds));
            glide -= step;
            Shift(axis, step);
            if (Overshoot(axis) is not 0 and var past && MovementType != MovementType.Unrestricted)
            {
                Shift(axis, -past);
                glide = 0;
            }
            return 0;
        }
        if (!Inertia || MathF.Abs(speed) < SlowestSpeed) return 0;
        speed *= MathF.Pow(DecelerationRate, seconds);
        Shift(axis, speed * seconds);
        return speed;
    }

    /// <summary>A critically damped spring, exact for any step length.</summary>
    float SpringBack(Axis axis, float over, float speed, float seconds)
    {
        float rate = 2 / Math.Max(Elasticity, 0.01f);
        float start = speed + rate * over, fading = MathF.Exp(-rate * seconds);
        float next = (over + start * seconds) * fading;
        speed = (start - rate * (over + start * seconds)) * fading;
        if (MathF.Abs(next) < 0.3f && MathF.Abs(speed) < SlowestSpeed) (next, speed) = (0, 0);
        Shift(axis, next - over);
        return speed;
    }

    /// <summary>Follows the pointer, with growing resistance beyond an end.</summary>
    void Pull(Axis axis, float delta)
    {
        float over = Overshoot(axis), length = ViewLength(axis);
        if (MovementType == MovementType.Elastic && over != 0 && length > 0)
        {
            float loose = Loosen(over, length) + delta;
            if (MathF.Sign(loose) == MathF.Sign(over))
            {
                Shift(axis, Resist(loose, length) - over);
                return;
            }
            // Back over the end and on into the content.
            Shift(axis, -over);
            delta = loose;
        }
        Shift(axis, delta);
        if (MovementType == MovementType.Unrestricted || Overshoot(axis) is not (not 0 and var past)) return;
        Shift(axis, MovementType == MovementType.Elastic && length > 0 ? Resist(past, length) - past : -past);
    }

    static float Resist(float delta, float length) =>
        MathF.Sign(delta) * length * (1 - 1 / (MathF.Abs(delta) * Resistance / length + 1));

    static float Loosen(float over, float length)
    {
        float share = Math.Min(MathF.Abs(over) / length, 0.99f);
        return MathF.Sign(over) * (1 / (1 - share) - 1) * length / Resistance;
    }

    void UpdateScrollbars(Vector2 position)
    {
        Show(HorizontalScrollbar, HorizontalScrollbarVisibility, Axis.X, position.X);
        Show(VerticalScrollbar, VerticalScrollbarVisibility, Axis.Y, position.Y);
        ExpandViewport();
    }

    void NotifyMoved(Vector2 position)
    {
        if (Vector2.DistanceSquared(position, _lastPosition) < 1e-12f) return;
        bool isFirst = float.IsNaN(_lastPosition.X);
        _lastPosition = position;
        if (!isFirst) ValueChanged.Invoke(position);
    }

    void NotifyEnds()
    {
        if (StartNear.Count + EndNear.Count == 0) return;
        var axis = Vertical ? Axis.Y : Axis.X;
        var (before, after) = Hidden(axis);
        if (IsReversed) (before, after) = (after, before);
        float near = ViewLength(axis) / 2, extent = Extent;
        bool wasStartNear = _isStartNear && extent == _lastExtent, wasEndNear = _isEndNear && extent == _lastExtent;
        (_isStartNear, _isEndNear, _lastExtent) = (before < near, after < near, extent);
        if (_isStartNear && !wasStartNear) StartNear.Invoke();
        if (_isEndNear && !wasEndNear) EndNear.Invoke();
    }

    void Show(ScrollBar? bar, ScrollBarVisibility visibility, Axis axis, float position)
    {
        if (bar.Live() is null) return;
        float seen = VisibleFraction(axis);
        if (visibility != ScrollBarVisibility.Permanent) bar!.Object.IsActive = seen < 0.999f;
        bar!.Size = Math.Max(seen, 0.05f);
        bar.SetWithoutNotify(IsTurned(bar) ? 1 - position : position);
    }

    void ExpandViewport()
    {
        bool expands = HorizontalScrollbarVisibility == ScrollBarVisibility.AutoHideAndExpandViewport
            || VerticalScrollbarVisibility == ScrollBarVisibility.AutoHideAndExpandViewport;
        if (!expands || Viewport.Live() is not { } viewport) return;
        float bottom = 0, right = 0;
        if (HorizontalScrollbar.Live() is { Object.IsActive: true } below) bottom = below.RectTransform.Height + HorizontalScrollbarSpacing;
        if (VerticalScrollbar.Live() is { Object.IsActive: true } beside) right = beside.RectTransform.Width + VerticalScrollbarSpacing;
        viewport.Fill(bottom: bottom, right: right);
    }

    void OnHorizontalBar(float value) => HorizontalNormalizedPosition = IsTurned(HorizontalScrollbar!) ? 1 - value : value;
    void OnVerticalBar(float value) => VerticalNormalizedPosition = IsTurned(VerticalScrollbar!) ? 1 - value : value;

    static bool IsTurned(ScrollBar bar) => bar.Direction is Direction.RightToLeft or Direction.TopToBottom;

    static void Link(ref ScrollBar? field, ScrollBar? bar, Action<float> listener)
    {
        field?.ValueChanged.Remove(listener);
        field = bar;
        bar?.ValueChanged.Add(listener);
    }
}
