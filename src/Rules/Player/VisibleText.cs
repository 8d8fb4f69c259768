using System.Globalization;
using System.Text;

namespace Kelvarin.Rules;

/// <summary>Removes characters with which a name could look empty, pass for another one or reverse the text around it.</summary>
public static class VisibleText
{
    /// <summary>The text without control, format and filler characters, trimmed; empty if nothing visible is left.</summary>
    public static string Of(string text) => string.Concat(text.EnumerateRunes().Where(IsVisible)).Trim();

    static bool IsVisible(Rune rune) => !IsBlankGlyph(rune.Value) && Rune.GetUnicodeCategory(rune) is not (
        UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator);

    /// <summary>Hangul fillers, the empty Braille cell, joiners and variation selectors: letters and marks that draw nothing.</summary>
    static bool IsBlankGlyph(int code) => code is 0x034F or 0x115F or 0x1160 or 0x17B4 or 0x17B5 or 0x2800 or 0x3164 or 0xFFA0
        or (>= 0x180B and <= 0x180F) or (>= 0xFE00 and <= 0xFE0F) or (>= 0xE0000 and <= 0xE0FFF);
}
