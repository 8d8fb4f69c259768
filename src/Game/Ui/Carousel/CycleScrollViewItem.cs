namespace Kelvarin.Game;

/// <summary>One item of a <see cref="CycleScrollView"/>: it is dragged with all others, and a tap turns it to the middle.</summary>
public partial class CycleScrollViewItem : AssetNodeWidget, IDrag, IEndDrag, IPointerClick
{
    CycleScrollView _cycleScrollView = null!;

    /// <summary>Its place from left to right.</summary>
    public int DisplayIndex { get; internal set; }

    /// <summary>Its number among all items.</summary>
    public int CurveOffSetIndex { get; private set; }
    public float CenterOffSet { get; private set; }
    public RectTransform RectTransform => Object.Rect!;

    internal void Initialize(CycleScrollView view, int index, float centerOffset) =>
        (_cycleScrollView, CurveOffSetIndex, CenterOffSet) = (view, index, centerOffset);

    public virtual void OnDrag(PointerEvent e) => _cycleScrollView.OnDrag(e.Delta.X);
    public virtual void OnEndDrag(PointerEvent e) => _cycleScrollView.OnEndDrag();
    public virtual void OnPointerClick(PointerEvent e) => _cycleScrollView.SetHorizontalTargetItemIndex(this);

    /// <param name="depth">From 0, behind all others, to 1.</param>
    public virtual void SetItemDepth(float depth, int count) => Object.SiblingIndex = (int)(depth * count);

    public virtual void SetItemAlpha(float alpha) { }

    /// <summary>It is in the middle, or no longer.</summary>
    public virtual void SetSelectState(bool isCenter) { }

    /// <summary>It has gone from one end of the row to the other: it may show something else now.</summary>
    public virtual void OnTranslated() { }
}
