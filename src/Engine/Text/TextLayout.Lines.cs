using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public sealed partial class TextLayout
{
    /// <summary>Distances from the top of a line to its baseline and to the bottom of its glyphs, in em units.</summary>
    const float Baseline = 1.03f, LowerEdge = 1.15f;

    /// <summary>Absorbs floating-point error in summed widths.</summary>
    const float Tolerance = 0.01f;

    /// <summary>One line; positions are relative to the upper left corner of the box, y down.</summary>
    struct Line
    {
        public int Start, End;
        public float Left, Top, Width;

        /// <summary>The largest font size in the line.</summary>
        public float Size;

        /// <summary>The line ends with a line feed, so another one follows.</summary>
        public bool NewLine;

        /// <summary>The line ends inside a word that is too long for one line.</summary>
        public bool BreaksWord;
    }

    readonly record struct Block(float Width, float Height, float LowerEdge, bool BreaksWord);

    /// <summary>The factor that <see cref="BestFit"/> applies to all sizes.</summary>
    float _scale = 1;

    float LineWidth => Wrap ? Area.Width : float.PositiveInfinity;

    /// <summary>Rebuilds the lines if anything that affects them has changed.</summary>
    TextLayout Arranged()
    {
        if (_linesValid) return this;
        Read();
        _linesValid = true;
        _quadsValid = false;
        _scale = BestFit ? FittingScale() : 1;
        bool isCentred = (int)Alignment % 3 == 1;
        var block = Flow(isCentred ? EvenWidth(LineWidth) : LineWidth, _scale, keep: true);
        if (AvoidsLoneEnd && !isCentred) JoinLoneEnds();

        var (top, bottom) = (0f, block.Height);
        var lines = _lines.AsSpan(0, _lineCount);
        foreach (ref var line in lines)
        {
            float x = 0;
            foreach (ref var letter in _letters.AsSpan(line.Start..line.End))
            {
                letter.X = x;
                x += letter.Advance * _scale;
            }
            var shape = AlignByGeometry ? ShapeOf(line) : new(0, 0, line.Width, 0);
            line.Left = (Area.Width - shape.Width) * ((int)Alignment % 3) / 2 - shape.X;
        }
        if (AlignByGeometry) (top, bottom) = (lines[0].Top + ShapeOf(lines[0]).Y, lines[^1].Top + ShapeOf(lines[^1]).YMax);
        float down = (Area.Height - (bottom - top)) * ((int)Alignment / 3) / 2 - top;
        foreach (ref var line in lines) line.Top += down;
        return this;
    }

    /// <summary>The box around a line's visible characters, from its own corner with y down; a blank line counts whole.</summary>
    Rect ShapeOf(in Line line)
    {
        Vector2 min = new(float.PositiveInfinity), max = new(float.NegativeInfinity);
        foreach (ref var letter in _letters.AsSpan(line.Start..line.End))
        {
            var shape = letter.Glyph.Shape;
            if (shape.Width <= 0) continue;
            float size = letter.Size * _scale;
            var corner = new Vector2(letter.X, line.Size * Baseline) + shape.Min * size;
            (min, max) = (Vector2.Min(min, corner), Vector2.Max(max, corner + shape.Size * size));
        }
        return min.X <= max.X ? Rect.FromMinMax(min, max) : new(0, 0, line.Width, Font.LineHeight(line.Size));
    }

    /// <summary>
    /// Moves the last break of each paragraph that ends in a single character, so that this gets company from the line before. The number
    /// of lines, their heights and the greatest width stay the same.
    /// </summary>
    void JoinLoneEnds()
    {
        for (int i = 1; i < _lineCount; i++)
        {
            ref var before = ref _lines[i - 1];
            ref var end = ref _lines[i];
            if (before.NewLine || before.BreaksWord || !IsLoneEnd(end)) continue;
            // A slightly narrower line breaks one step earlier. What follows must not become the longer of the two.
            var shorter = NextLine(before.Start, before.Width - 2 * Tolerance, _scale);
            var longer = NextLine(shorter.End, shorter.Width, _scale);
            if (shorter.BreaksWord || longer.End != end.End || shorter.Size != before.Size || longer.Size != end.Size) continue;
            (shorter.Top, longer.Top) = (before.Top, end.Top);
            (before, end) = (shorter, longer);
        }
    }

    /// <summary>Whether a paragraph's last line consists of one character and its punctuation.</summary>
    bool IsLoneEnd(in Line line)
    {
        if (!line.NewLine && line.End < _letterCount) return false;
        int characters = 0;
        foreach (ref var letter in _letters.AsSpan(line.Start..line.End))
        {
            if (letter.Kind is BreakKind.Word or BreakKind.Wide && !letter.Joined && ++characters > 1) return false;
        }
        return characters == 1;
    }

    /// <summary>
    /// Returns the smallest width that needs no more lines than this one. It balances the lines, so that no last character stands alone.
    /// </summary>
    public float EvenWidth(float width)
    {
        if (PreferredWidth * _scale <= width + Tolerance) return width;
        var whole = Flow(width, _scale, keep: false);
        if (whole.BreaksWord) return width;
        float narrow = whole.Width / 2, wide = whole.Width;
        while (wide - narrow > Size * _scale / 4)
        {
            float middle = (narrow + wide) / 2;
            var block = Flow(middle, _scale, keep: false);
            if (block.BreaksWord || block.Height > whole.Height + Tolerance) narrow = middle;
            // A line of one character may be wider than its box.
            else wide = Math.Min(middle, block.Width);
        }
        return wide;
    }

    /// <summary>Breaks the text into lines for a width and measures them; stores them only if <paramref name="keep"/> is set.</summary>
    Block Flow(float width, float scale, bool keep)
    {
        var block = new Block();
        float top = 0;
        if (keep) _lineCount = 0;
        var line = new Line { NewLine = true };
        while (line.End < _letterCount || line.NewLine)
        {
            line = NextLine(line.End, width, scale);
            line.Top = top;
            float lowerEdge = top + line.Size * LowerEdge;
            if (keep)
            {
                if (Truncate && _lineCount > 0 && lowerEdge > Area.Height + Tolerance) break;
                if (_lineCount == _lines.Length) Array.Resize(ref _lines, _lineCount * 2);
                _lines[_lineCount++] = line;
            }
            float height = Font.LineHeight(line.Size);
            block = new(Math.Max(block.Width, line.Width), top + height, lowerEdge, block.BreaksWord || line.BreaksWord);
            top += height * LineSpacing;
        }
        return block;
    }

    Line NextLine(int start, float width, float scale)
    {
        // "Visible" leaves out the spaces at the end: they may hang over the edge.
        float x = 0, visible = 0, size = 0;
        var possible = new Line();
        for (int i = start; i < _letterCount; i++)
        {
            ref var letter = ref _letters[i];
            if (letter.Kind == BreakKind.NewLine)
            {
                while (i + 1 < _letterCount && _letters[i + 1].Joined) i++;
                return new()
                {
                    Start = start,
                    End = i + 1,
                    Width = Math.Min(x, Math.Max(visible, width)),
                    Size = Math.Max(size, letter.Size * scale),
                    NewLine = true,
                };
            }
            if (i > start && !letter.Joined)
            {
                if (LineBreaks.Allowed(_letters[i - 1].Kind, letter.Kind))
                    possible = new() { Start = start, End = i, Width = visible, Size = size };
                if (letter.Kind != BreakKind.Space && x + letter.Advance * scale > width + Tolerance)
                    return possible.End > 0 ? possible : new() { Start = start, End = i, Width = visible, Size = size, BreaksWord = true };
            }
            x += letter.Advance * scale;
            size = Math.Max(size, letter.Size * scale);
            if (letter.Kind != BreakKind.Space) visible = x;
        }
        return new()
        {
            Start = start,
            End = _letterCount,
            Width = Math.Min(x, Math.Max(visible, width)),
            Size = size > 0 ? size : Size * scale,
        };
    }

    float FittingScale()
    {
        int smallest = (int)Math.Max(1, MinSize), largest = (int)Math.Max(smallest, MaxSize);
        while (smallest < largest)
        {
            int middle = (smallest + largest + 1) / 2;
            var block = Flow(LineWidth, middle / Size, keep: false);
            bool fits = !block.BreaksWord && block.Width <= Area.Width + Tolerance && block.LowerEdge <= Area.Height + Tolerance;
            if (fits) smallest = middle;
            else largest = middle - 1;
        }
        return smallest / Size;
    }
}
