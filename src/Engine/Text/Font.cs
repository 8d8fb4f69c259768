using System.Globalization;
using Kelvarin.Data;

namespace Kelvarin.Engine;

[Flags]
public enum FontStyle
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
    BoldAndItalic = Bold | Italic,
}

/// <summary>
/// A list of system font families in order of preference. Each character comes from the first family that has it, falling back to the
/// families of <see cref="Default"/>; emoji come from the system's emoji font. Metrics scale linearly with the size and need no window.
/// Thread-safe.
/// </summary>
public sealed class Font(string name, string[] families, int weight = 400) : IStoredReference
{
    /// <summary>Line height as a multiple of the font size. It is fixed, so that text has the same height on every system.</summary>
    const float LineHeightOfSize = 1.3f;

    static readonly string[] Chinese =
    [
        "Noto Sans CJK SC", "Noto Sans SC", "Source Han Sans SC", "Microsoft YaHei", "PingFang SC", "Hiragino Sans GB",
        "WenQuanYi Micro Hei", "WenQuanYi Zen Hei", "Droid Sans Fallback", "SimHei", "SimSun",
    ];

    /// <summary>Font families that cover Chinese, in order of preference.</summary>
    public static IReadOnlyList<string> ChineseFamilies => Chinese;

    static readonly string[] Signs =
    [
        "Segoe UI", "Segoe UI Symbol", "Helvetica Neue", "Apple Symbols", "Noto Sans", "Noto Sans Symbols2", "DejaVu Sans", "Arial",
    ];

    /// <summary>The built-in font: the system's Chinese sans serif.</summary>
    public static Font Default { get; } = new("default", []);

    static int _warned;

    /// <summary>False if Chinese text shows as boxes. The first call may wait for the system's fonts.</summary>
    public static bool HasChinese => Default.Glyph('中', FontStyle.Normal) is FontGlyph { Id: not 0 };

    readonly Table _normal = new([.. families, .. Chinese, .. Signs], weight);
    readonly Table _bold = new([.. families, .. Chinese, .. Signs], Math.Clamp(weight + 300, 700, 900));

    public string Name { get; } = name;

    /// <summary>Scans the system's fonts on a background thread, so that the first text doesn't have to wait for it.</summary>
    public static void Preload() => new Thread(() =>
    {
        foreach (char c in "中a1") _ = (Default.Glyph(c, FontStyle.Normal), Default.Glyph(c, FontStyle.Bold));
    })
    { IsBackground = true, Name = "fonts" }.Start();

    public float LineHeight(float size) => size * LineHeightOfSize;

    /// <summary>Returns the width of the text as a single line.</summary>
    public float Width(ReadOnlySpan<char> text, float size, FontStyle style = FontStyle.Normal)
    {
        float width = 0;
        for (int i = 0, length; i < text.Length; i += length) width += Advance(text[i..], size, style, out length);
        return width;
    }

    /// <summary>Returns the advance of the text's first character, and its length in UTF-16 units.</summary>
    public float Advance(ReadOnlySpan<char> text, float size, FontStyle style, out int length)
    {
        length = CharacterLength(text);
        text = text[..length];
        if (length > 1 && Emoji(text, style) is { } emoji) return emoji.Advance * size;
        float advance = 0;
        for (int i = 0; i < length; i++)
            if (!IsSecondHalf(text, i)) advance += Glyph(CharacterAt(text, i), style).Advance;
        return advance * size;
    }

    /// <summary>Returns the height of the text's first character; 0 for a blank.</summary>
    public float GlyphHeight(ReadOnlySpan<char> text, float size, FontStyle style = FontStyle.Normal) =>
        (Emoji(text[..CharacterLength(text)], style) ?? Glyph(CharacterAt(text, 0), style)).Shape.Height * size;

    /// <summary>Returns the length of the first character (grapheme cluster), in UTF-16 units.</summary>
    internal static int CharacterLength(ReadOnlySpan<char> text)
    {
        // Fast path: below the combining marks, and for Chinese characters, one unit is one character.
        if (text.Length == 1 || (IsSimple(text[0]) && IsSimple(text[1]))) return 1;
        return StringInfo.GetNextTextElementLength(text);
    }

    static bool IsSimple(char c) => c is >= ' ' and < '\u0300' or >= '\u3000' and <= '\u3029' or >= '\u4e00' and <= '\u9fff';

    /// <summary>
    /// Returns the glyph of a whole emoji, such as a family; null for other text. An emoji of one UTF-16 unit is also a common
    /// <see cref="Glyph"/>.
    /// </summary>
    internal Glyph? Emoji(ReadOnlySpan<char> character, FontStyle style)
    {
        if (!Characters.IsEmoji(character)) return null;
        return EmojiFont.Find(character) ?? Glyph(CharacterAt(character, 0), style);
    }

    internal Glyph Glyph(int character, FontStyle style) => ((style & FontStyle.Bold) != 0 ? _bold : _normal).Find(character);

    internal static int CharacterAt(ReadOnlySpan<char> text, int index) =>
        char.IsHighSurrogate(text[index]) && index + 1 < text.Length && char.IsLowSurrogate(text[index + 1])
            ? char.ConvertToUtf32(text[index], text[index + 1])
            : text[index];

    static bool IsSecondHalf(ReadOnlySpan<char> text, int index) =>
        index > 0 && char.IsLowSurrogate(text[index]) && char.IsHighSurrogate(text[index - 1]);

    static void WarnWithoutChinese()
    {
        if (Interlocked.Exchange(ref _warned, 1) != 0) return;
        Log.Warning(
            "This system has no Chinese font, so Chinese text shows as boxes. Install one, for example Noto Sans CJK, and start again.");
    }

    /// <summary>Glyph cache, in blocks of 256 characters.</summary>
    sealed class Table(string[] families, int weight)
    {
        readonly Glyph?[]?[] _blocks = new Glyph?[0x1100][];
        FontFace[]? _faces;

        public Glyph Find(int character) => _blocks[character >> 8]?[character & 255] ?? Add(character);

        Glyph Add(int character)
        {
            lock (_blocks)
            {
                _faces ??= Open();
                var glyph = Choose(character);
                (_blocks[character >> 8] ??= new Glyph?[256])[character & 255] = glyph;
                return glyph;
            }
        }

        Glyph Choose(int character)
        {
            if (character < ' '
                || character is >= 0x7f and < 0xa0 or >= 0x200b and <= 0x200f or >= 0xfe00 and <= 0xfe0f or 0x2060 or 0xfeff)
                return _faces![0].Blank();
            bool isEmoji = Characters.IsEmoji(character);
            if (isEmoji && EmojiFont.Find(character) is { } emoji) return emoji;
            foreach (var face in _faces!)
                if (face.Find(character) is { } glyph) return glyph;
            if (!isEmoji && !IsPictograph(character)) return _faces[0].Missing(character);
            return EmojiFont.Find(character) ?? EmojiGlyph.Missing;
        }

        /// <summary>Symbols of which many are emoji too, so that the emoji font is the last to ask.</summary>
        static bool IsPictograph(int character) => character is >= 0x2600 and <= 0x27bf or >= 0x1f000 and < 0x1fb00;

        FontFace[] Open()
        {
            var faces = families.Distinct().Select(family => FontFace.Find(family, weight)).OfType<FontFace>().ToList();
            foreach (char needed in "中a")
            {
                if (faces.Exists(face => face.Find(needed) is not null)) continue;
                if (FontFace.With(needed, weight) is { } other) faces.Add(other);
                else if (needed == '中') WarnWithoutChinese();
            }
            return faces.Count > 0 ? [.. faces] : [FontFace.Any(weight)];
        }
    }
}
