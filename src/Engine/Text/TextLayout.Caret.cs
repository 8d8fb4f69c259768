using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// A caret position as an index into the text. At a soft line break the same index is both the end of one line and the start of the next;
/// AtLineEnd tells them apart.
/// </summary>
public readonly record struct Caret(int Index, bool AtLineEnd = false);

/// <summary>Caret and selection queries for text fields.</summary>
public sealed partial class TextLayout
{
    /// <summary>Returns the caret's rectangle, as high as its line.</summary>
    public Rect CaretArea(Caret caret, float width = 3)
    {
        int number = LineOf(caret);
        ref var line = ref _lines[number];
        var top = FromCorner(line.Left + XOf(line, caret.Index), line.Top);
        float height = Font.LineHeight(line.Size);
        return new(top.X - width / 2, top.Y - height, width, height);
    }

    public Caret CaretAt(Vector2 point)
    {
        Arranged();
        float down = Area.YMax - point.Y;
        int line = 0;
        while (line < _lineCount - 1 && down >= _lines[line + 1].Top) line++;
        return CaretOnLine(line, point.X);
    }

    /// <summary>
    /// Returns the caret position on a line nearest to x. Lines before the first and after the last give the text's start and end.
    /// </summary>
    public Caret CaretOnLine(int number, float x)
    {
        Arranged();
        if (number < 0) return new(0);
        if (number >= _lineCount) return new(Text.Length);
        ref var line = ref _lines[number];
        x -= Area.X + line.Left;
        for (int i = line.Start; i < line.End; i = After(i))
        {
            ref var letter = ref _letters[i];
            if (letter.Kind == BreakKind.NewLine || x < letter.X + letter.Advance * _scale / 2) return new(letter.Index);
        }
        return LineEnd(number);
    }

    public int LineOf(Caret caret)
    {
        Arranged();
        int line = 0;
        while (line < _lineCount - 1 && (caret.Index > IndexAt(_lines[line].End) || (caret.Index == IndexAt(_lines[line].End)
            && (!caret.AtLineEnd || _lines[line].NewLine)))) line++;
        return line;
    }

    public Caret LineStart(int number) => new(IndexAt(Arranged()._lines[number].Start));

    public Caret LineEnd(int number)
    {
        ref var line = ref Arranged()._lines[number];
        if (!line.NewLine) return new(IndexAt(line.End), AtLineEnd: true);
        int last = line.End - 1;
        while (_letters[last].Joined) last--;
        return new(_letters[last].Index);
    }

    /// <summary>Returns the index after the next character, including its combining marks.</summary>
    public int Next(int index)
    {
        Read();
        int i = 0;
        while (i < _letterCount && (_letters[i].Joined || _letters[i].Index <= index)) i++;
        return IndexAt(i);
    }

    public int Previous(int index)
    {
        Read();
        int i = _letterCount - 1;
        while (i > 0 && (_letters[i].Joined || _letters[i].Index >= index)) i--;
        return i < 0 ? 0 : _letters[i].Index;
    }

    /// <summary>Adds one rectangle for each line of the range.</summary>
    public void AddSelection(int from, int to, List<Rect> areas)
    {
        Arranged();
        foreach (ref var line in _lines.AsSpan(0, _lineCount))
        {
            if (to <= IndexAt(line.Start) || from >= IndexAt(line.End)) continue;
            float left = XOf(line, from), right = XOf(line, to);
            // A selected line feed shows as a small step.
            if (line.NewLine && to >= IndexAt(line.End)) right += line.Size / 4;
            float height = Font.LineHeight(line.Size);
            var corner = FromCorner(line.Left + left, line.Top + height);
            areas.Add(new(corner.X, corner.Y, right - left, height));
        }
    }

    int IndexAt(int letter) => letter < _letterCount ? _letters[letter].Index : Text.Length;

    int After(int letter)
    {
        do letter++;
        while (letter < _letterCount && _letters[letter].Joined);
        return letter;
    }

    /// <summary>Returns the x offset of this index within the line, clamped to the line's end.</summary>
    float XOf(in Line line, int index)
    {
        float x = 0;
        for (int i = line.Start; i < line.End; i++)
        {
            ref var letter = ref _letters[i];
            if (letter.Index >= index) return letter.X;
            x = letter.X + letter.Advance * _scale;
        }
        return x;
    }
}
