namespace Kelvarin.Game;

/// <summary>Places text in a bubble by the nine-slice border of the bubble's sprite.</summary>
static class BubbleText
{
    /// <summary>Moves a label that is anchored at the bubble's top left inside the border. Returns the total padding around it.</summary>
    public static Vector2 Inset(Label text, Image bubble)
    {
        // The top border holds the bubble's tail, so the bottom one serves as the padding on both sides.
        var border = bubble.Sprite!.Border - bubble.Sprite.Outset;
        var (left, bottom, right) = (border.X, border.Y, border.Z);
        text.RectTransform.AnchoredPosition = new(left, -bottom);
        return new(left + right, 2 * bottom);
    }

    /// <summary>The size of a text in a bubble that may be as wide as the screen.</summary>
    public static Vector2 Measure(Label text, string content, float paddingWidth) =>
        text.BubbleSize(content, CanvasHelper.ScreenWidth - paddingWidth - text.FontSize);
}
