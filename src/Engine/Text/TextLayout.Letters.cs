using Kelvarin.Data;

namespace Kelvarin.Engine;

public sealed partial class TextLayout
{
    /// <summary>One visible code point or a whole emoji; tags have no entry.</summary>
    struct PlacedGlyph
    {
        public Glyph Glyph;

        /// <summary>Index in the text, in UTF-16 units.</summary>
        public int Index;

        /// <summary>Font size and advance before <see cref="BestFit"/> scales them.</summary>
        public float Size, Advance;

        /// <summary>Offset from the start of its line.</summary>
        public float X;

        /// <summary>The colour from a tag; null uses the text's colour.</summary>
        public Color? Color;
        public BreakKind Kind;
        public bool Italic;

        /// <summary>Combines with the previous glyph, as an accent does.</summary>
        public bool Joined;
    }

    record struct RunStyle(float Size, FontStyle Style, Color? Color);

    readonly List<Tag> _tags = [];
    readonly List<int> _openTags = [];
    readonly Stack<RunStyle> _looks = [];

    /// <summary>Rebuilds the glyph list if the text or font has changed.</summary>
    TextLayout Read()
    {
        if (_lettersValid) return this;
        _lettersValid = true;
        _preferredWidth = null;
        _preferredHeight = null;
        _letterCount = _characterCount = 0;
        if (_letters.Length < Text.Length) _letters = new PlacedGlyph[Math.Max(Text.Length, _letters.Length * 2)];

        _tags.Clear();
        _looks.Clear();
        if (RichText) Engine.RichText.FindTags(Text, _tags, _openTags);

        var look = new RunStyle(Size, Style, null);
        int at = 0;
        foreach (var tag in _tags)
        {
            AddLetters(at, tag.Start, look);
            at = tag.Start + tag.Length;
            if (tag.Closing)
            {
                look = _looks.Pop();
                continue;
            }
            _looks.Push(look);
            look = tag.Kind switch
            {
                TagKind.Bold => look with { Style = look.Style | FontStyle.Bold },
                TagKind.Italic => look with { Style = look.Style | FontStyle.Italic },
                TagKind.Color => look with { Color = tag.Color },
                _ => look with { Size = tag.Size },
            };
        }
        AddLetters(at, Text.Length, look);
        return this;
    }

    void AddLetters(int start, int end, RunStyle look)
    {
        var text = Text.AsSpan(0, end);
        while (start < end)
        {
            int next = start + Font.CharacterLength(text[start..]);
            var emoji = next - start > 1 ? Font.Emoji(text[start..next], look.Style) : null;
            int first = _letterCount;
            for (int i = start; i < next; i++)
            {
                int character = Font.CharacterAt(text, i);
                ref var letter = ref _letters[_letterCount++];
                letter.Glyph = emoji ?? Font.Glyph(character, look.Style);
                letter.Index = i;
                letter.Size = look.Size;
                letter.Advance = letter.Glyph.Advance * look.Size;
                letter.Color = look.Color;
                letter.Italic = (look.Style & FontStyle.Italic) != 0;
                letter.Joined = i > start;
                letter.Kind = letter.Joined ? _letters[first].Kind : emoji is null ? LineBreaks.KindOf(character) : BreakKind.Wide;
                if (emoji is not null) break;
                if (character > char.MaxValue) i++;
            }
            _characterCount++;
            start = next;
        }
    }
}
