namespace Kelvarin.Game;

public enum DialogItemPos { Left, Right, Central }

/// <summary>An item of a <see cref="DialogScrollRect"/>.</summary>
public interface IDialogItem
{
    float GetHeight();

    /// <summary>The item's distance from its side of the view.</summary>
    float GetPadding();
    Transform GetTransform();
    DialogItemPos GetItemPos();

    void SetRectTransform(Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot)
    {
        var rect = GetTransform().Object.Rect!;
        (rect.AnchorMin, rect.AnchorMax, rect.Pivot) = (anchorMin, anchorMax, pivot);
    }

    void SetPosition(float x, float y) => GetTransform().Object.Rect!.AnchoredPosition = new(x, y);
}

/// <summary>Stacks the lines of a call in the scroll view on its object and keeps the last in view. The caller owns the items.</summary>
public sealed partial class DialogScrollRect : Component
{
    /// <summary>Both sides use the left padding.</summary>
    [Stored] public Padding Padding;
    [Stored] public float Spacing;

    readonly List<IDialogItem> _items = [];

    ScrollView Scroll => field ??= Get<ScrollView>()!;

    public void AddNewItem(IDialogItem item)
    {
        item.GetTransform().Object.SetParent(Scroll.Content!.Object);
        _items.Add(item);
        Resize();
    }

    /// <summary>Gives up an item's place.</summary>
    public void Remove(IDialogItem item)
    {
        _items.Remove(item);
        Resize();
    }

    public void Clear()
    {
        _items.Clear();
        Resize();
    }

    /// <summary>Call it after an item has changed its height.</summary>
    public void Resize()
    {
        float height = Padding.Top;
        foreach (var item in _items)
        {
            float inset = item.GetPadding() + Padding.Left;
            var (side, x) = item.GetItemPos() switch
            {
                DialogItemPos.Left => (0f, inset),
                DialogItemPos.Right => (1f, -inset),
                _ => (0.5f, 0f),
            };
            var anchor = new Vector2(side, 1);
            item.SetRectTransform(anchor, anchor, anchor);
            item.SetPosition(x, -height - Spacing);
            height += Spacing + item.GetHeight();
        }
        Scroll.Content!.Height = height;
        Scroll.VerticalNormalizedPosition = 0;
    }
}
