using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

public enum ContentType
{
    Standard,
    IntegerNumber,
    DecimalNumber,
    Alphanumeric,
    Password,

    /// <summary>Digits, hidden like a password.</summary>
    Pin,

    /// <summary>A person's name: letters of any script, with single blanks and marks between them. Latin words get capitals.</summary>
    Name,

    /// <summary>Only the characters of an address, in an order that can become one.</summary>
    EmailAddress,
}

public enum LineType
{
    /// <summary>Enter ends the editing.</summary>
    SingleLine,

    /// <summary>Wraps long lines but accepts no line feeds. Enter ends the editing only if there is a button for it.</summary>
    MultiLineSubmit,
    MultiLineNewline,
}

/// <summary>A text input control. It is in edit mode while it is selected.</summary>
public partial class TextField : Selectable, IBeginDrag, IDragFilter, IEndDrag
{
    string _text = "", _textBefore = "";

    /// <summary>The label that shows the text; the field controls its content.</summary>
    [Stored] public Label? TextComponent { get; set; }

    /// <summary>Shown while the text is empty.</summary>
    [Stored] public Graphic? Placeholder { get; set; }

    [Stored] public ContentType ContentType { get; set => Change(ref field, value); }
    [Stored] public LineType LineType { get; set => Change(ref field, value); }

    /// <summary>
    /// A button that Enter clicks after editing has ended. If only a form's last field has one, Enter leads there from field to field.
    /// </summary>
    [Stored] public Button? EnterButton { get; set; }

    /// <summary>The maximum length; 0 for no limit.</summary>
    [Stored] public int CharacterLimit { get; set; }
    [Stored] public bool ReadOnly { get; set; }
    [Stored] public char AsteriskChar { get; set => Change(ref field, value); } = '•';

    /// <summary>Blinks per second; 0 for a steady caret.</summary>
    [Stored] public float CaretBlinkRate { get; set; } = 0.85f;
    [Stored] public float CaretWidth { get; set; } = 4;

    /// <summary>Whether to use <see cref="CaretColor"/> instead of the text's colour.</summary>
    [Stored] public bool CustomCaretColor { get; set; }
    [Stored] public Color CaretColor { get; set; } = Color.White;
    [Stored] public Color SelectionColor { get; set; } = new(0.36f, 0.72f, 1, 0.45f);

    [Stored] public string Text { get => _text; set => Set(value, notify: true); }

    public Signal<string> ValueChanged { get; } = new();

    /// <summary>
    /// Raised when editing ends: on Enter, on a tap elsewhere (before that tap is handled), or when the field is deactivated.
    /// </summary>
    public Signal<string> EndEdit { get; } = new();

    public bool IsEditing { get; private set; }

    /// <summary>
    /// Ends the editing with the text that it began with; null while nothing is edited. Where a name is edited in place, the back key does
    /// this first.
    /// </summary>
    public Action? CancelAction => IsEditing ? Cancel : null;

    /// <summary>While true, the text is always selected as a whole, so that any change replaces all of it.</summary>
    public bool IsAtomic { get; set; }

    public bool IsSecret => ContentType is ContentType.Password or ContentType.Pin;

    public void SetWithoutNotify(string text) => Set(text, notify: false);

    void Set(string? text, bool notify)
    {
        text = Allowed(text ?? "", "", "", int.MaxValue);
        if (CharacterLimit > 0) text = Characters.Shorten(text, CharacterLimit);
        if (text == _text) return;
        _text = text;
        CaretPosition = SelectionAnchorPosition = Math.Min(CaretPosition, text.Length);
        if (IsEditing) CaretPosition = SelectionAnchorPosition = text.Length;
        Show();
        if (notify) ValueChanged.Invoke(text);
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        Show();
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    protected override void OnDisable()
    {
        _forwardedDrag.Leave();
        StopEditing();
        base.OnDisable();
    }

    public override void OnSelect(PointerEvent? e)
    {
        base.OnSelect(e);
        if (!IsInteractable || IsEditing) return;
        IsEditing = true;
        _textBefore = _text;
        CaretPosition = SelectionAnchorPosition = _text.Length;
        Show();
    }

    public override void OnDeselect(PointerEvent? e)
    {
        base.OnDeselect(e);
        StopEditing();
    }

    void Cancel()
    {
        Text = _textBefore;
        World.Part<PointerEvents>().Select(null);
    }

    void StopEditing()
    {
        if (!IsEditing) return;
        IsEditing = false;
        _lastTap = double.NegativeInfinity;
        // Drop any uncommitted composition.
        World.Input.StopText();
        Show();
        EndEdit.Invoke(_text);
    }

    /// <summary>Updates the label: text, composition, caret and selection.</summary>
    void Show()
    {
        if (!IsAwake || TextComponent.Live() is not { } label) return;
        var composition = IsEditing && !IsSecret ? World.Input.Composition : Composition.None;
        label.SupportRichText = false;
        label.VerticalOverflow = TextOverflow.Overflow;
        label.HorizontalOverflow = LineType == LineType.SingleLine ? TextOverflow.Overflow : TextOverflow.Wrap;
        string text = !IsSecret ? _text
            : label.Text.Length == _text.Length && label.Text.StartsWith(AsteriskChar) ? label.Text
            : new string(AsteriskChar, _text.Length);
        label.Text = composition.IsEmpty ? text : text.Insert(CaretPosition, composition.Text);
        if (Placeholder.Live() is { } placeholder) placeholder.IsEnabled = label.Text.Length == 0;
        Mark(label, composition);
    }

    void Mark(Label label, Composition composition)
    {
        var marks = label.Marks ??= new TextMarks();
        marks.Clear();
        if (!IsEditing)
        {
            marks.Shift = default;
            return;
        }
        var layout = label.UpdateLayout();
        int start = CaretPosition, caret = start + (composition.IsEmpty ? 0 : composition.MarkStart);
        var area = layout.CaretArea(new Caret(caret, composition.IsEmpty && _caretAtLineEnd), CaretWidth);
        var moved = Follow(area, label.RectTransform.Rect, layout);
        marks.Shift += moved;
        if (moved != default)
        {
            layout = label.UpdateLayout();
            area = area with { X = area.X + moved.X, Y = area.Y + moved.Y };
        }
        marks.CaretColor = CustomCaretColor ? CaretColor : label.Color;
        marks.SelectionColor = SelectionColor;
        if (composition.IsEmpty && HasSelection) marks.Select(layout, SelectionStart, SelectionEnd);
        if (!composition.IsEmpty)
        {
            marks.Underline(layout, start, start + composition.Text.Length, thick: false);
            if (composition.MarkLength > 0) marks.Underline(layout, caret, caret + composition.MarkLength, thick: true);
        }
        bool isSeen = CaretBlinkRate <= 0 || (World.Clock.UnscaledTime - _caretMoved) * CaretBlinkRate % 1 < 0.5;
        marks.Caret = isSeen ? area : null;
        ReportCaret(label, area);
    }

    /// <summary>Returns the scroll offset that keeps the caret inside the box without leaving a gap after the text.</summary>
    Vector2 Follow(Rect caret, Rect box, TextLayout layout)
    {
        if (LineType == LineType.SingleLine)
        {
            float overflow = layout.PreferredWidth + CaretWidth - box.Width;
            if (overflow <= 0) return new(-TextComponent!.Marks!.Shift.X, 0);
            float move = caret.X < box.X ? box.X - caret.X : caret.XMax > box.XMax ? box.XMax - caret.XMax : 0;
            // A text that has become shorter fills the box again.
            float end = layout.CaretArea(new Caret(TextComponent!.Text.Length), CaretWidth).XMax;
            return new(Math.Max(move, box.XMax - end), 0);
        }
        return new(0, caret.Y < box.Y ? box.Y - caret.Y : caret.YMax > box.YMax ? box.YMax - caret.YMax : 0);
    }

    /// <summary>Reports the caret's position to the system, which shows the input method's candidate list beside it.</summary>
    void ReportCaret(Label label, Rect caret)
    {
        var low = label.RectTransform.ToWorldPoint(new(caret.X, caret.Y, 0));
        var high = label.RectTransform.ToWorldPoint(new(caret.XMax, caret.YMax, 0));
        var entry = new TextEntry(Rect.FromMinMax(new(low.X, low.Y), new(high.X, high.Y)), IsSecret);
        if (World.Input.TextEntry != entry) World.Input.StartText(entry);
    }
}
