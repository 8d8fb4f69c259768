using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>What the focused text field tells the system.</summary>
/// <param name="Caret">On the logical screen; the list of an input method opens beside it.</param>
/// <param name="IsSecret">A password: no input method, no suggestions.</param>
public readonly record struct TextEntry(Rect Caret, bool IsSecret = false);

/// <summary>Text that an input method is still working on; the field draws it at its caret without owning it.</summary>
public readonly record struct Composition(string Text, int MarkStart, int MarkLength)
{
    public static Composition None => new("", 0, 0);
    public bool IsEmpty => string.IsNullOrEmpty(Text);
}
