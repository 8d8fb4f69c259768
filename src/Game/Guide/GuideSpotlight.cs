namespace Kelvarin.Game;

/// <summary>
/// Dims the screen except for the highlighted objects, frames them, and shows a tapping or dragging hand. All of it follows its targets
/// when they move, and disappears while they are hidden.
/// </summary>
public sealed partial class GuideSpotlight : Component, IContentValidator
{
    /// <summary>The number of holes that the shader can cut.</summary>
    public const int MaxTargets = 4;

    /// <summary>How far a hole reaches beyond its target.</summary>
    const float Margin = 12;

    const float TapSeconds = 0.3f, DragSeconds = 0.5f;

    static readonly Vector2 TapOffset = new(70, -40), TapTravel = new(0, 15);
    static readonly Color Dimmed = new(0, 0, 0, 0.67f);
    static readonly string[] ClipRects = [.. Enumerable.Range(0, MaxTargets).Select(slot => $"_ClipRect{slot}")];

    /// <summary>The highlight frames, one for each slot.</summary>
    [Stored] RectTransform[] _arrows = [];

    /// <summary>Marks where a drag should end.</summary>
    [Stored] RectTransform _arrow;
    [Stored] RectTransform _hand;
    [Stored] public SceneObject AttackOrderImg;

    readonly List<SceneObject> _targets = [];
    Image _dimming = null!;
    Material _material = null!;
    SceneObject? _handFrom, _dragTo;
    float _handTime;

    public IEnumerable<string> Validate()
    {
        if (_arrows.Length != MaxTargets) yield return $"needs {MaxTargets} highlight frames";
        if (Get<Image>()?.Material is null) yield return "needs an Image with the spotlight material";
    }

    protected override void OnWake()
    {
        _dimming = Object.Require<Image>();
        _dimming.Material = _material = _dimming.Material!.Copy();
    }

    protected override void OnDestroy() => _material.Dispose();

    /// <summary>Returns to the state in which a guide begins: dimmed, with nothing highlighted.</summary>
    public void Reset()
    {
        Clear();
        ClearDragOrClick();
        SetMask(isMask: true, isTransparent: false);
        AttackOrderImg.IsActive = false;
    }

    public void SetMask(bool isMask, bool isTransparent) =>
        (_dimming.IsEnabled, _dimming.Color) = (isMask, isTransparent ? default : Dimmed);

    /// <exception cref="InvalidDataException">All slots are in use.</exception>
    public void AddTarget(SceneObject target)
    {
        if (_targets.Count == _arrows.Length) throw new InvalidDataException($"at most {_arrows.Length} targets can be highlighted");
        _targets.Add(target);
        PlaceHighlight(_targets.Count - 1);
    }

    public void Clear()
    {
        _targets.Clear();
        for (int slot = 0; slot < _arrows.Length; slot++) ClearTarget(slot);
    }

    /// <summary>Closes one slot's hole and hides its frame.</summary>
    public void ClearTarget(int index)
    {
        SetHole(index, Vector4.Zero);
        _arrows[index].Object.IsActive = false;
    }

    /// <summary>Shows the hand tapping the first target, or dragging it to the second.</summary>
    public void AddDragOrClick(SceneObject target1, SceneObject? target2)
    {
        (_handFrom, _dragTo, _handTime) = (target1, target2, 0);
        PlaceHand();
    }

    public void ClearDragOrClick()
    {
        (_handFrom, _dragTo) = (null, null);
        PlaceHand();
    }

    /// <summary>Hides the hand. The arrow stays, to show where the drag should end.</summary>
    public void HideDragPath()
    {
        _handFrom = null;
        PlaceHand();
    }

    /// <summary>Whether a highlight or a target of the hand lies in this area of the screen.</summary>
    public bool Overlaps(Rect area)
    {
        foreach (var target in _targets)
            if (Overlaps(target, area)) return true;
        return Overlaps(_handFrom, area) || Overlaps(_dragTo, area);
    }

    static bool Overlaps(SceneObject? target, Rect area) => BoundsOf(target)?.Intersect(area) is { Width: > 0, Height: > 0 };

    protected override void OnLateFrame()
    {
        for (int slot = 0; slot < _targets.Count; slot++) PlaceHighlight(slot);
        _handTime += World.Clock.UnscaledDelta;
        PlaceHand();
    }

    void PlaceHighlight(int slot)
    {
        if (BoundsOf(_targets[slot]) is not { } bounds)
        {
            ClearTarget(slot);
            return;
        }
        var min = ToLocal(bounds.Min) - new Vector2(Margin);
        var max = ToLocal(bounds.Max) + new Vector2(Margin);
        SetHole(slot, new(min.X, min.Y, max.X, max.Y));
        var frame = _arrows[slot];
        (frame.AnchoredPosition, frame.Size) = (min, max - min);
        frame.Object.IsActive = true;
    }

    void SetHole(int slot, Vector4 corners)
    {
        if (_material.GetVector(ClipRects[slot]) != corners) _material.Set(ClipRects[slot], corners);
    }

    void PlaceHand()
    {
        var from = BoundsOf(_handFrom)?.Center;
        var to = BoundsOf(_dragTo)?.Center;
        (_hand.Object.IsActive, _arrow.Object.IsActive) = (from is not null, to is not null);
        if (to is not null) _arrow.AnchoredPosition = ToLocal(to.Value);
        if (from is null) return;
        var position = to is null
            ? from.Value + TapOffset + TapTravel * Swing(TapSeconds)
            : Vector2.Lerp(from.Value, to.Value, Swing(DragSeconds));
        _hand.AnchoredPosition = ToLocal(position);
    }

    /// <summary>Goes smoothly from 0 to 1 in the given time, and back again.</summary>
    float Swing(float seconds) => 0.5f - 0.5f * MathF.Cos(MathF.PI * _handTime / seconds);

    /// <summary>Local points count from the centre of the screen, as the shader's do.</summary>
    Vector2 ToLocal(Vector2 screenPoint) => Transform.ToLocalPoint(new(screenPoint, 0)).AsVector2();

    static Rect? BoundsOf(SceneObject? target) => target.Live() is { IsActiveInTree: true, Rect: { } rect } ? rect.WorldBounds : null;
}
