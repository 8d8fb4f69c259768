/*
 * Finds style tags in a text and hands back only matched, properly nested pairs. FindTags scans
 * for each '<', lets TryRead check the syntax, and keeps the list indexes of unclosed tags in a
 * stack. TextLayout.Read pushes a style for each opening tag and pops one for each closing tag, so
 * an unpaired entry would unbalance its stack.
 */
using System.Globalization;
using Kelvarin.Data;

namespace Kelvarin.Engine;

enum TagKind : byte { Bold, Italic, Color, Size }

readonly record struct Tag(int Start, int Length, TagKind Kind, bool Closing, Color Color, float Size);

/// <summary>
/// Parses the tags &lt;b&gt;, &lt;i&gt;, &lt;color=#RRGGBB&gt; (or #RGB, #RRGGBBAA) and &lt;size=40&gt;. Unknown and unmatched tags are
/// plain text.
/// </summary>
static class RichText
{
    const float LargestSize = 400;

    /// <summary>Fills the list with complete pairs only, in the order of the text and properly nested.</summary>
    public static void FindTags(ReadOnlySpan<char> text, List<Tag> tags, List<int> open)
    {
        tags.Clear();
        open.Clear();
        // Counts the open tags of each TagKind, which serves as the index; a fifth kind needs a
        // longer span.
        Span<int> waiting = stackalloc int[4];
        int at = 0;
        while (text[at..].IndexOf('<') is >= 0 and var found)
        {
            at += found;
            if (!TryRead(text, at, out var tag))
            {
                // Skips just the '<', so in "<<b>" the tag at index 1 is still found.
                at++;
                continue;
            }
            at += tag.Length;
            if (!tag.Closing)
            {
                open.Add(tags.Count);
                waiting[(int)tag.Kind]++;
                tags.Add(tag);
            }
            else if (waiting[(int)tag.Kind] > 0)
            {
                // Tags opened in between and not closed stay plain text.
                while (tags[open[^1]].Kind != tag.Kind) DropLastOpen(tags, open, waiting);
                open.RemoveAt(open.Count - 1);
                waiting[(int)tag.Kind]--;
                tags.Add(tag);
            }
        }
        while (open.Count > 0) DropLastOpen(tags, open, waiting);
        tags.RemoveAll(tag => tag.Length == 0);
    }

    static void DropLastOpen(List<Tag> tags, List<int> open, Span<int> waiting)
    {
        int last = open[^1];
        waiting[(int)tags[last].Kind]--;
        // Blanked rather than removed, because the indexes in the open list must stay valid;
        // FindTags deletes the zero-length entries at the end.
        tags[last] = default;
        open.RemoveAt(open.Count - 1);
    }

    static bool TryRead(ReadOnlySpan<char> text, int start, out Tag tag)
    {
        tag = default;
        // The '>' must be within 32 characters of the start. No match gives 0 and "<>" gives 2, so
        // both are rejected below.
        int length = text[start..Math.Min(text.Length, start + 32)].IndexOf('>') + 1;
        if (length < 3) return false;
        var inside = text.Slice(start + 1, length - 2);
        bool closing = inside[0] == '/';
        if (closing) inside = inside[1..];

        int equals = inside.IndexOf('=');
        var name = equals < 0 ? inside : inside[..equals];
        if (KindOf(name) is not { } kind) return false;
        bool valued = !closing && kind is TagKind.Color or TagKind.Size;
        // Rejects "<b=1>", "<color>" and "</size=40>": a value is required on opening colour and
        // size tags and forbidden elsewhere.
        if (valued != equals >= 0) return false;

        var value = inside[(equals + 1)..].Trim('"');
        var color = Color.White;
        float size = 0;
        if (valued && kind == TagKind.Color && !(value.StartsWith('#') && Color.TryParse(value, out color))) return false;
        // Signs, spaces and exponents fail to parse, and the decimal separator is a point in every
        // culture.
        if (valued && kind == TagKind.Size
            && !(float.TryParse(value, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out size)
            && size is >= 1 and <= LargestSize)) return false;
        tag = new(start, length, kind, closing, color, size);
        return true;
    }

    static TagKind? KindOf(ReadOnlySpan<char> name) =>
        Is(name, "b") ? TagKind.Bold
        : Is(name, "i") ? TagKind.Italic
        : Is(name, "color") ? TagKind.Color
        : Is(name, "size") ? TagKind.Size
        : null;

    static bool Is(ReadOnlySpan<char> name, string tag) => name.Equals(tag, StringComparison.OrdinalIgnoreCase);
}
