namespace Kelvarin.Engine;

/// <summary>A character's line-breaking class.</summary>
enum BreakKind : byte
{
    /// <summary>Latin letters, digits and whatever stays together as one word.</summary>
    Word,

    /// <summary>Chinese characters, kana, emoji: a line may break on both sides.</summary>
    Wide,
    Space,
    NewLine,

    /// <summary>Opening punctuation, which can't end a line.</summary>
    Opening,

    /// <summary>Opening punctuation that also sticks to a Latin word before it, as in "f(x)".</summary>
    NarrowOpening,

    /// <summary>Closing punctuation, which can't start a line.</summary>
    Closing,

    /// <summary>Closing punctuation that also sticks to a Latin word after it, as in "3.14" or "don’t".</summary>
    NarrowClosing,

    /// <summary>A straight quotation mark, which may open or close, so it sticks to both sides.</summary>
    Quote,
}

/// <summary>Line-breaking rules for mixed Chinese and Latin text.</summary>
static class LineBreaks
{
    const string Openings = "（［｛〈《「『【〔〖〘〚〝￥＄£";
    const string NarrowOpenings = "([{“‘$¥€#@«";
    const string Closings = "）］｝〉》」』】〕〗〙〛〞〟，。、；：？！．％‰℃℉…‥—―～〜·・‧々〻ゝゞヽヾーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ￠°′″";
    const string NarrowClosings = ")]}”’.,:;!?%-/\\|»–";

    public static BreakKind KindOf(int character)
    {
        if (character is >= 0x4e00 and <= 0x9fff) return BreakKind.Wide;
        if (character is ' ' or '\t' or 0x3000) return BreakKind.Space;
        if (character is '\n' or '\r' or 0x2028 or 0x2029) return BreakKind.NewLine;
        if (character is >= 'a' and <= 'z' or >= 'A' and <= 'Z' or >= '0' and <= '9' or > 0xffff)
            return IsWide(character) ? BreakKind.Wide : BreakKind.Word;
        char c = (char)character;
        if (c is '"' or '\'') return BreakKind.Quote;
        if (NarrowClosings.Contains(c)) return BreakKind.NarrowClosing;
        if (Closings.Contains(c)) return BreakKind.Closing;
        if (NarrowOpenings.Contains(c)) return BreakKind.NarrowOpening;
        if (Openings.Contains(c)) return BreakKind.Opening;
        return IsWide(character) ? BreakKind.Wide : BreakKind.Word;
    }

    /// <summary>Whether a line may break between two adjacent characters.</summary>
    public static bool Allowed(BreakKind before, BreakKind after)
    {
        // Spaces hang over the end of their line.
        if (after is BreakKind.Space or BreakKind.NewLine or BreakKind.Closing) return false;
        if (before == BreakKind.Space) return true;
        if (after is BreakKind.NarrowClosing or BreakKind.Quote) return false;
        return before switch
        {
            BreakKind.Opening or BreakKind.NarrowOpening or BreakKind.Quote => false,
            BreakKind.Word or BreakKind.NarrowClosing => after is BreakKind.Wide or BreakKind.Opening,
            _ => true,
        };
    }

    /// <summary>Whether the character is full-width, as Chinese characters are.</summary>
    public static bool IsWide(int character) => character
        is >= 0x1100 and <= 0x115f or >= 0x2600 and <= 0x27bf or >= 0x2e80 and <= 0xa4cf or >= 0xac00 and <= 0xd7a3
        or >= 0xf900 and <= 0xfaff or >= 0xfe30 and <= 0xfe6f or >= 0xff00 and <= 0xff60 or >= 0xffe0 and <= 0xffe6 or >= 0x1f000;
}
