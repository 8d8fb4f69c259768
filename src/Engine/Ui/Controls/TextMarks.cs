using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Caret, selection and the underlined part of an input method, drawn behind a field's letters.</summary>
sealed class TextMarks
{
    readonly List<Rect> _selection = [], _underlined = [];

    /// <summary>How far the text is moved so that the caret stays in view.</summary>
    public Vector2 Shift;

    /// <summary>None while the caret is hidden.</summary>
    public Rect? Caret;
    public Color CaretColor, SelectionColor;

    public void Clear()
    {
        _selection.Clear();
        _underlined.Clear();
        Caret = null;
    }

    public void Select(TextLayout layout, int from, int to) => layout.AddSelection(from, to, _selection);

    /// <summary>Unfinished text; the part that the input method asks about has a thick line.</summary>
    public void Underline(TextLayout layout, int from, int to, bool thick)
    {
        int first = _underlined.Count;
        layout.AddSelection(from, to, _underlined);
        for (int i = first; i < _underlined.Count; i++) _underlined[i] = _underlined[i] with { Height = thick ? 5 : 2 };
    }

    public void Draw(DrawQueue queue, in Matrix4x4 world, Color textColor)
    {
        uint selected = SelectionColor.WithAlpha(SelectionColor.A * textColor.A).Rgba;
        foreach (var area in _selection) queue.Simple(null, area, selected, world);
        foreach (var area in _underlined) queue.Simple(null, area, textColor.Rgba, world);
        if (Caret is { } caret) queue.Simple(null, caret, CaretColor.WithAlpha(CaretColor.A * textColor.A).Rgba, world);
    }
}
