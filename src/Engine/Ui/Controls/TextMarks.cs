using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>The caret, selection and composition underline, drawn behind a text field's glyphs.</summary>
sealed class TextMarks
{
    readonly List<Rect> _selection = [], _underlined = [];

    /// <summary>The scroll offset that keeps the caret in view.</summary>
    public Vector2 Shift;

    /// <summary>The caret's rectangle; null while it is hidden.</summary>
    public Rect? Caret;
    public Color CaretColor, SelectionColor;

    public void Clear()
    {
        _selection.Clear();
        _underlined.Clear();
        Caret = null;
    }

    public void Select(TextLayout layout, int from, int to) => layout.AddSelection(from, to, _selection);

    /// <summary>Underlines composition text; the segment being converted gets a thick line.</summary>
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
