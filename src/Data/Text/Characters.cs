using System.Globalization;
using System.Text;

namespace Kelvarin.Data;

/// <summary>
/// Characters as a reader counts them (grapheme clusters): a letter with its accents, a flag and a family of emoji are one each.
/// </summary>
public static class Characters
{
    /// <summary>Merges the emoji on both sides into one, such as a family.</summary>
    public const char Joiner = '\u200D';

    /// <summary>After a character that is text by default, such as ❤ or 1, asks for its emoji.</summary>
    public const char EmojiSelector = '\uFE0F';

    /// <summary>After an emoji, asks for a plain character.</summary>
    public const char TextSelector = '\uFE0E';

    /// <summary>The key around a digit, as in 1️⃣.</summary>
    public const char Keycap = '\u20E3';

    /// <summary>
    /// Unicode's property Emoji_Presentation, with the code points that are reserved for later emoji: the first character of each range
    /// and the first one after it.
    /// </summary>
    static readonly int[] EmojiRanges =
    [
        0x231A, 0x231C, 0x23E9, 0x23ED, 0x23F0, 0x23F1, 0x23F3, 0x23F4, 0x25FD, 0x25FF, 0x2614, 0x2616, 0x2648, 0x2654, 0x267F, 0x2680,
        0x2693, 0x2694, 0x26A1, 0x26A2, 0x26AA, 0x26AC, 0x26BD, 0x26BF, 0x26C4, 0x26C6, 0x26CE, 0x26CF, 0x26D4, 0x26D5, 0x26EA, 0x26EB,
        0x26F2, 0x26F4, 0x26F5, 0x26F6, 0x26FA, 0x26FB, 0x26FD, 0x26FE, 0x2705, 0x2706, 0x270A, 0x270C, 0x2728, 0x2729, 0x274C, 0x274D,
        0x274E, 0x274F, 0x2753, 0x2756, 0x2757, 0x2758, 0x2795, 0x2798, 0x27B0, 0x27B1, 0x27BF, 0x27C0, 0x2B1B, 0x2B1D, 0x2B50, 0x2B51,
        0x2B55, 0x2B56, 0x1F004, 0x1F005, 0x1F0CF, 0x1F0D0, 0x1F18E, 0x1F18F, 0x1F191, 0x1F19B, 0x1F1E6, 0x1F200, 0x1F201, 0x1F202,
        0x1F21A, 0x1F21B, 0x1F22F, 0x1F230, 0x1F232, 0x1F237, 0x1F238, 0x1F23B, 0x1F250, 0x1F252, 0x1F300, 0x1F321, 0x1F32D, 0x1F336,
        0x1F337, 0x1F37D, 0x1F37E, 0x1F394, 0x1F3A0, 0x1F3CB, 0x1F3CF, 0x1F3D4, 0x1F3E0, 0x1F3F1, 0x1F3F4, 0x1F3F5, 0x1F3F8, 0x1F43F,
        0x1F440, 0x1F441, 0x1F442, 0x1F4FD, 0x1F4FF, 0x1F53E, 0x1F54B, 0x1F54F, 0x1F550, 0x1F568, 0x1F57A, 0x1F57B, 0x1F595, 0x1F597,
        0x1F5A4, 0x1F5A5, 0x1F5FB, 0x1F650, 0x1F680, 0x1F6C6, 0x1F6CC, 0x1F6CD, 0x1F6D0, 0x1F6D3, 0x1F6D5, 0x1F6E0, 0x1F6EB, 0x1F6ED,
        0x1F6F4, 0x1F700, 0x1F7E0, 0x1F7EC, 0x1F7F0, 0x1F7F1, 0x1F90C, 0x1F93B, 0x1F93C, 0x1F946, 0x1F947, 0x1FA00, 0x1FA70, 0x1FB00,
    ];

    /// <summary>Whether this code point is an emoji on its own. ❤ and digits need an <see cref="EmojiSelector"/>.</summary>
    public static bool IsEmoji(int codePoint)
    {
        if (codePoint < EmojiRanges[0]) return false;
        int index = Array.BinarySearch(EmojiRanges, codePoint);
        return ((index >= 0 ? index : ~index - 1) & 1) == 0;
    }

    /// <summary>Whether this one character, which may have several code points, is an emoji.</summary>
    public static bool IsEmoji(ReadOnlySpan<char> character)
    {
        Rune.DecodeFromUtf16(character, out var first, out int length);
        var rest = character[length..];
        if (rest is [TextSelector, ..]) return false;
        return IsEmoji(first.Value) || rest is [EmojiSelector, ..]
            || rest.Length > 0 && Rune.GetUnicodeCategory(first) == UnicodeCategory.OtherSymbol;
    }

    /// <summary>Truncates the text to a length in UTF-16 units, without splitting a character.</summary>
    public static string Shorten(string text, int length)
    {
        if (text.Length <= length) return text;
        int end = 0;
        while (end + StringInfo.GetNextTextElementLength(text.AsSpan(end)) is var next && next <= length) end = next;
        return text[..end];
    }
}
