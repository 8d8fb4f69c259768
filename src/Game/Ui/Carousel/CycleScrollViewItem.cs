namespace Kelvarin.Game;

/// <summary>One item of a <see cref="CycleScrollView"/>. Dragging it turns the carousel, and a tap centres it.</summary>
public partial class CycleScrollViewItem : AssetNodeWidget, IDragFilter, IEndDrag, IPointerClick
{
    CycleScrollView _cycleScrollView = null!;

    /// <summary>Its current position from left to right.</summary>
    [field: Stored] public int DisplayIndex { get; internal set; }

    /// <summary>Its fixed index among the items.</summary>
    public int CurveOffSetIndex { get; private set; }
    public float CenterOffSet { get; private set; }
    public RectTransform RectTransform => Object.Rect!;

    internal void Initialize(CycleScrollView view, int index, float centerOffset) =>
        (_cycleScrollView, CurveOffSetIndex, CenterOffSet) = (view, index, centerOffset);

    bool IDragFilter.FollowsDrag(PointerEvent e) => e.IsHorizontal;

    public virtual void OnDrag(PointerEvent e) => _cycleScrollView.OnDrag(e.Delta.X);
    public virtual void OnEndDrag(PointerEvent e) => _cycleScrollView.OnEndDrag();
    public virtual void OnPointerClick(PointerEvent e) => _cycleScrollView.SetHorizontalTargetItemIndex(this);

    /// <param name="depth">From 0 (behind all others) to 1 (in front).</param>
    public virtual void SetItemDepth(float depth, int count) => Object.SiblingIndex = (int)(depth * count);

    public virtual void SetItemAlpha(float alpha) { }

    /// <summary>Called when the item becomes, or stops being, the centre one.</summary>
    public virtual void SetSelectState(bool isCenter) { }

    /// <summary>Called when the item wraps from one end to the other, so that it can show other content.</summary>
    public virtual void OnTranslated() { }
}
