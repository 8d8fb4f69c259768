namespace Kelvarin.Game;

/// <summary>Measures text as a label would lay it out, to size chat bubbles and boxes.</summary>
public static class TextExtension
{
    [ThreadStatic] static TextLayout? _layout;

    public static float GetTextWidth(this Label text, string str) => text.Font.Width(str, text.FontSize, text.FontStyle);

    /// <summary>Returns the longest prefix of the label's text that fits the width.</summary>
    public static string StripText(this Label text, float width)
    {
        string content = text.Text;
        float taken = 0;
        for (int i = 0, length; i < content.Length; i += length)
        {
            taken += text.Font.Advance(content.AsSpan(i), text.FontSize, text.FontStyle, out length);
            if (taken > width) return content[..i];
        }
        return content;
    }

    /// <summary>Truncates the label's text and appends the suffix if the text fills the width.</summary>
    public static void Ellipsis(this Label text, float maxWidth, string suffix)
    {
        if (text.GetTextWidth(text.Text) >= maxWidth) text.Text = text.StripText(maxWidth - text.GetTextWidth(suffix)) + suffix;
    }

    /// <summary>Shows a text on one line, ending in an ellipsis if it is wider than the label.</summary>
    public static void SetOneLine(this Label label, string text)
    {
        label.Text = text;
        label.Ellipsis(label.Object.Rect!.Size.X, "…");
    }

    /// <summary>Computes a text's preferred width, capped at the limit, and its height at that width.</summary>
    public static void CalculateSize(this Label text, string content, float limitWidth, out float width, out float height)
    {
        var layout = LayoutOf(text, content);
        width = Math.Min(layout.PreferredWidth, limitWidth);
        height = layout.PreferredHeight(width);
    }

    /// <summary>The size of the smallest bubble for a text that needs no more rows than one of the greatest width.</summary>
    public static Vector2 BubbleSize(this Label text, string content, float limitWidth)
    {
        var layout = LayoutOf(text, content);
        float width = MathF.Ceiling(layout.EvenWidth(Math.Min(layout.PreferredWidth, limitWidth)));
        return new(width, layout.PreferredHeight(width));
    }

    static TextLayout LayoutOf(Label text, string content)
    {
        var layout = _layout ??= new TextLayout();
        (layout.Font, layout.Size, layout.Style) = (text.Font, text.FontSize, text.FontStyle);
        (layout.LineSpacing, layout.RichText, layout.Text) = (text.LineSpacing, text.SupportRichText, content);
        return layout;
    }
}

/// <summary>Measures text with only a font, allowing a line break between any two characters.</summary>
public static class TextHelper
{
    /// <param name="maxWidth">Raised to the width of the widest line.</param>
    public static void CalculateSize(Font font, int fontSize, FontStyle style, string info, float limitWidth, float reserveWidth,
        ref float maxWidth, out float height)
    {
        float room = limitWidth - (fontSize + reserveWidth), line = 0, tallest = fontSize;
        int lines = 1;
        for (int i = 0, length; i < info.Length; i += length)
        {
            float advance = font.Advance(info.AsSpan(i), fontSize, style, out length);
            if (info[i] == '\n')
            {
                Close(ref maxWidth);
                line = 0;
                continue;
            }
            tallest = Math.Max(tallest, font.GlyphHeight(info.AsSpan(i), fontSize, style));
            if (line + advance <= room) line += advance;
            else
            {
                Close(ref maxWidth);
                line = advance;
            }
        }
        if (line != 0) Close(ref maxWidth);
        height = (font.LineHeight(fontSize) * 0.5f + tallest) * (lines - 1) + tallest;

        void Close(ref float widest)
        {
            widest = Math.Max(widest, line);
            lines++;
        }
    }

    /// <summary>The seconds that a text which vanishes by itself has to stay, so that it can be noticed and read.</summary>
    public static float ReadingTime(string text) => Math.Max(2, 0.14f * text.Length);

    public static bool IsRichText(string text) => text.Contains("</");
}
