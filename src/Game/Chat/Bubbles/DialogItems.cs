namespace Kelvarin.Game;

/// <summary>What the items of a <see cref="DialogScrollRect"/> share: a side and a padding from the template.</summary>
public abstract partial class DialogItem : Component, IDialogItem
{
    [Stored] public float Padding;
    [Stored] public DialogItemPos Pos;

    public abstract float GetHeight();
    public float GetPadding() => Padding;
    public Transform GetTransform() => Transform;
    public DialogItemPos GetItemPos() => Pos;
}

/// <summary>An item of a fixed height.</summary>
public partial class DefaultDialogItem : DialogItem
{
    [Stored] public float Height;

    public override float GetHeight() => Height;
}

/// <summary>A bubble that fits its text, or shows that somebody is typing. Its label, image and animation are among its children.</summary>
public sealed partial class TextDialogItem : DialogItem, IRecyclable
{
    Label _text = null!;
    VopiceInputAnimation _animation = null!;
    Vector2 _reserve, _emptySize;

    public void Initialize()
    {
        _emptySize = Object.Rect!.Size;
        _text = Object.GetInChildren<Label>()!;
        _animation = Object.GetInChildren<VopiceInputAnimation>()!;
        _reserve = BubbleText.Inset(_text, Object.GetInChildren<Image>()!);
    }

    public void Display(string info)
    {
        var size = BubbleText.Measure(_text, info, _reserve.X + 2 * Padding);
        Object.Rect!.Size = size + _reserve;
        (_text.RectTransform.Size, _text.Text) = (size, info);
        StopAnimation();
    }

    /// <summary>An empty bubble, in which somebody is typing.</summary>
    public void DisplayAnimation()
    {
        (Object.Rect!.Size, _text.Text) = (_emptySize, "");
        _animation.Object.IsActive = true;
    }

    public void StopAnimation() => _animation.Object.IsActive = false;

    public override float GetHeight() => Object.Rect!.Height;

    public void Recycle()
    {
        Object.IsActive = false;
        Object.SetParent(null);
    }

    public void Dispose() => Object.Destroy();
}
