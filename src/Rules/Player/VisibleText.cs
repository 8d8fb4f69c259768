using System.Buffers;
using System.Globalization;
using System.Text;
using Kelvarin.Data;

namespace Kelvarin.Rules;

/// <summary>Removes characters with which a name could look empty, pass for another one or reverse the text around it.</summary>
public static class VisibleText
{
    /// <summary>The text without control, format and filler characters, trimmed; empty if nothing visible is left.</summary>
    public static string Of(string text)
    {
        var visible = new StringBuilder(text.Length);
        int length;
        for (var rest = text.AsSpan(); rest.Length > 0; rest = rest[length..])
        {
            length = StringInfo.GetNextTextElementLength(rest);
            AddVisible(rest[..length], visible);
        }
        return visible.ToString().Trim();
    }

    static void AddVisible(ReadOnlySpan<char> character, StringBuilder visible)
    {
        var before = default(Rune);
        int length;
        for (var rest = character; rest.Length > 0; rest = rest[length..])
        {
            Rune.DecodeFromUtf16(rest, out var rune, out length);
            if (IsVisible(rune) || ChangesEmoji(rune, before, rest[length..])) visible.Append(rune);
            before = rune;
        }
    }

    static bool IsVisible(Rune rune) => !IsBlankGlyph(rune.Value) && Rune.GetUnicodeCategory(rune) is not (
        UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator);

    /// <summary>Hangul fillers, the empty Braille cell, joiners and variation selectors: letters and marks that draw nothing.</summary>
    static bool IsBlankGlyph(int code) => code is 0x034F or 0x115F or 0x1160 or 0x17B4 or 0x17B5 or 0x2800 or 0x3164 or 0xFFA0
        or (>= 0x180B and <= 0x180F) or (>= 0xFE00 and <= 0xFE0F) or (>= 0xE0000 and <= 0xE0FFF);

    /// <summary>Whether an invisible code point turns its neighbours in the same character into another picture.</summary>
    static bool ChangesEmoji(Rune rune, Rune before, ReadOnlySpan<char> after) => rune.Value switch
    {
        Characters.EmojiSelector => after is [Characters.Keycap] || IsSymbol(before) && !Characters.IsEmoji(before.Value),
        Characters.Joiner => Rune.DecodeFromUtf16(after, out var next, out _) == OperationStatus.Done && IsSymbol(next),
        _ => false,
    };

    static bool IsSymbol(Rune rune) =>
        Rune.GetUnicodeCategory(rune) is UnicodeCategory.OtherSymbol or UnicodeCategory.MathSymbol;
}
