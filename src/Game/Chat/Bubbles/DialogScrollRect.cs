namespace Kelvarin.Game;

public enum DialogItemPos { Left, Right, Central }

/// <summary>An item of a <see cref="DialogScrollRect"/>.</summary>
public interface IDialogItem
{
    float GetHeight();

    /// <summary>The item's distance from its side of the view.</summary>
    float GetPadding();
    Transform GetTransform();
    void SetRectTransform(Vector2 anchorMin, Vector2 anchorMax, Vector2 pivot);
    void SetPosition(float x, float y);
    DialogItemPos GetItemPos();
}

/// <summary>Stacks the lines of a call in the scroll view on its object and keeps the last in view. The caller owns the items.</summary>
public sealed partial class DialogScrollRect : Component
{
    /// <summary>Both sides use the left padding.</summary>
    [Stored] public Padding Padding;
    [Stored] public float Spacing;

    ScrollView? _scroll;

    /// <summary>The y of the next item, and of the last one; 0 or negative.</summary>
    float _height, _lastHeight;

    public void Initialize()
    {
        if (_scroll is not null) return;
        _scroll = Get<ScrollView>()!;
        _height = _lastHeight = -Padding.Top;
    }

    public void AddNewItem(IDialogItem item)
    {
        Initialize();
        _lastHeight = _height;
        item.GetTransform().Object.SetParent(_scroll!.Content!.Object);
        float inset = item.GetPadding() + Padding.Left;
        var (side, x) = item.GetItemPos() switch
        {
            DialogItemPos.Left => (0f, inset),
            DialogItemPos.Right => (1f, -inset),
            _ => (0.5f, 0f),
        };
        var anchor = new Vector2(side, 1);
        item.SetRectTransform(anchor, anchor, anchor);
        item.SetPosition(x, _lastHeight - Spacing);
        ResizeLastItem(item);
    }

    /// <summary>Call it after the last item has changed its height.</summary>
    public void ResizeLastItem(IDialogItem item) => EndAt(_lastHeight - Spacing - item.GetHeight());

    /// <summary>Gives up the last item's place.</summary>
    public void ResetToLastHeight() => EndAt(_lastHeight);

    public void Clear() => _height = -Padding.Top;

    void EndAt(float height)
    {
        _height = height;
        _scroll!.Content!.Height = -height;
        _scroll.VerticalNormalizedPosition = 0;
    }
}
