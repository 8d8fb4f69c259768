using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Describes the focused text field to the system.</summary>
/// <param name="Caret">The caret on the logical screen; the input method's candidate list opens beside it.</param>
/// <param name="IsSecret">A password field: no input method, no suggestions.</param>
public readonly record struct TextEntry(Rect Caret, bool IsSecret = false);

/// <summary>An input method's uncommitted text. The field draws it at the caret, but it isn't part of the field's text.</summary>
public readonly record struct Composition(string Text, int MarkStart, int MarkLength)
{
    public static Composition None => new("", 0, 0);
    public bool IsEmpty => string.IsNullOrEmpty(Text);
}
