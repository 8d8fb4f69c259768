using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A transform with a rectangle, anchored to its parent's: anchor 0,0 is the parent's lower left corner, 1,1 the upper right. On an axis
/// with equal anchors the size is fixed; otherwise it stretches with the parent.
/// </summary>
public sealed partial class RectTransform : Transform
{
    Vector2 _anchorMin = new(0.5f), _anchorMax = new(0.5f), _pivot = new(0.5f), _sizeDelta = new(100);
    Rect _rect;

    [Stored]
    public Vector2 AnchorMin
    {
        get => _anchorMin;
        set => Change(ref _anchorMin, value);
    }

    [Stored]
    public Vector2 AnchorMax
    {
        get => _anchorMax;
        set => Change(ref _anchorMax, value);
    }

    /// <summary>The normalized point of the rectangle that is positioned, and about which it rotates and scales.</summary>
    [Stored]
    public Vector2 Pivot
    {
        get => _pivot;
        set => Change(ref _pivot, value);
    }

    /// <summary>The size minus the distance between the anchors.</summary>
    [Stored]
    public Vector2 SizeDelta
    {
        get => _sizeDelta;
        set => Change(ref _sizeDelta, value);
    }

    /// <summary>The pivot's offset from its reference point between the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => new(AnchoredPosition3.X, AnchoredPosition3.Y);
        set => AnchoredPosition3 = new(value, AnchoredPosition3.Z);
    }

    public Vector3 AnchoredPosition3
    {
        get => Offset;
        set => Offset = value;
    }

    /// <summary>The rectangle in local space, whose origin is the pivot.</summary>
    public Rect Rect
    {
        get
        {
            Refresh();
            return _rect;
        }
    }

    /// <summary>The actual size. Setting it keeps the anchors and changes <see cref="SizeDelta"/>.</summary>
    public Vector2 Size
    {
        get => Rect.Size;
        set => SizeDelta = value - (_anchorMax - _anchorMin) * ParentRect.Size;
    }

    public float Width
    {
        get => Size.X;
        set => Size = Size with { X = value };
    }

    public float Height
    {
        get => Size.Y;
        set => Size = Size with { Y = value };
    }

    /// <summary>Stretches the rectangle over its parent, with these insets.</summary>
    public void Fill(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        (AnchorMin, AnchorMax) = (Vector2.Zero, Vector2.One);
        SizeDelta = new(-left - right, -bottom - top);
        AnchoredPosition = new(left * (1 - _pivot.X) - right * _pivot.X, bottom * (1 - _pivot.Y) - top * _pivot.Y);
    }

    /// <summary>Writes the corners in the order lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var (rect, toWorld) = (Rect, ToWorld);
        corners[0] = Vector3.Transform(new Vector3(rect.X, rect.Y, 0), toWorld);
        corners[1] = Vector3.Transform(new Vector3(rect.X, rect.YMax, 0), toWorld);
        corners[2] = Vector3.Transform(new Vector3(rect.XMax, rect.YMax, 0), toWorld);
        corners[3] = Vector3.Transform(new Vector3(rect.XMax, rect.Y, 0), toWorld);
    }

    Rect ParentRect => (Parent as RectTransform)?.Rect ?? default;

    private protected override Vector3 AnchorPoint
    {
        get
        {
            var parent = ParentRect;
            return new(parent.Min + (_anchorMin + (_anchorMax - _anchorMin) * _pivot) * parent.Size, 0);
        }
    }

    private protected override void RefreshSize()
    {
        var size = _sizeDelta + (_anchorMax - _anchorMin) * ParentRect.Size;
        _rect = new Rect(-_pivot.X * size.X, -_pivot.Y * size.Y, size.X, size.Y);
    }

    void Change(ref Vector2 member, Vector2 value)
    {
        if (member == value) return;
        member = value;
        MarkMoved();
        OnResized();
    }
}
