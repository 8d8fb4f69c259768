namespace Kelvarin.Engine;

// Keyboard, mouse and clipboard handling.
partial class TextField
{
    const double DoubleTap = 0.35;

    double _caretMoved, _lastTap = double.NegativeInfinity;
    bool _caretAtLineEnd;
    ForwardedDrag _forwardedDrag;

    /// <summary>The caret's index in the text, in UTF-16 units.</summary>
    public int CaretPosition { get; private set; }

    /// <summary>The other end of the selection; equals the caret position when nothing is selected.</summary>
    public int SelectionAnchorPosition { get; private set; }

    bool HasSelection => SelectionStart != SelectionEnd;
    int SelectionStart => IsAtomic ? 0 : Math.Min(CaretPosition, SelectionAnchorPosition);
    int SelectionEnd => IsAtomic ? _text.Length : Math.Max(CaretPosition, SelectionAnchorPosition);

    /// <summary>Selects a range of the text; equal indices only move the caret.</summary>
    public void SelectText(int anchor, int caret)
    {
        SelectionAnchorPosition = Math.Clamp(anchor, 0, _text.Length);
        MoveCaret(new Caret(Math.Clamp(caret, 0, _text.Length)), extend: true);
        Show();
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsEditing)
        {
            Select();
            // That has scrolled to the end, but the tap hits the text as the player sees it.
            TextComponent.Live()?.Marks?.Shift = default;
        }
        if (!IsEditing) return;
        DropComposition();
        double now = World.Clock.UnscaledTime;
        if (now - _lastTap < DoubleTap) SelectText(0, _text.Length);
        else if (CaretUnder(e) is { } caret) MoveCaret(caret, extend: (World.Input.Modifiers & KeyModifiers.Shift) != 0);
        _lastTap = now;
        Show();
    }

    /// <summary>A drag selects text. A button inside the field takes the focus away, and can be pressed with a hand that slips.</summary>
    bool IDragFilter.FollowsDrag(PointerEvent e) => IsMine(e) ? IsEditing : ForwardedDrag.IsFollowed(this, e);

    bool IsMine(PointerEvent e) => LineType != LineType.SingleLine || e.IsHorizontal;

    public void OnBeginDrag(PointerEvent e) => _forwardedDrag.Begin(this, e, IsMine(e));
    public void OnEndDrag(PointerEvent e) => _forwardedDrag.End(this, e);

    public void OnDrag(PointerEvent e)
    {
        if (_forwardedDrag.Move(this, e) || !IsEditing) return;
        DropComposition();
        if (CaretUnder(e) is not { } caret) return;
        MoveCaret(caret, extend: true);
        Show();
    }

    /// <summary>Cancels the input method's composition, as a tap into the text does.</summary>
    void DropComposition()
    {
        if (World.Input.Composition.IsEmpty) return;
        World.Input.StopText();
        Show();
    }

    Caret? CaretUnder(PointerEvent e) =>
        TextComponent.Live() is { } label && label.RectTransform.TryGetLocal(e.Position, out var point)
            ? label.UpdateLayout().CaretAt(point)
            : null;

    internal void Take(in InputEvent input)
    {
        if (!IsEditing || !IsInteractable) return;
        if (input.Kind == InputEventKind.Text) Insert(input.Text);
        else if (input.Kind == InputEventKind.Compose && HasSelection && input.Text.Length > 0) ReplaceSelection("");
        else if (input.Kind == InputEventKind.KeyDown) Press(input.Key, input.Modifiers, input.IsRepeat);
    }

    /// <summary>Updates the blinking caret and the input method's composition.</summary>
    protected override void OnFrame()
    {
        if (!IsEditing) return;
        if (IsInteractable) Show();
        // A canvas group has disabled the field meanwhile.
        else World.Part<PointerEvents>().Select(null);
    }

    void Press(Key key, KeyModifiers modifiers, bool isRepeat)
    {
        bool extend = (modifiers & KeyModifiers.Shift) != 0, byWord = (modifiers & KeyModifiers.Control) != 0;
        var layout = TextComponent.Live()?.UpdateLayout();
        if (layout is null) return;
        var caret = new Caret(CaretPosition, _caretAtLineEnd);
        switch (key)
        {
            case Key.Left:
                MoveCaret(
                    new(HasSelection && !extend ? SelectionStart : byWord ? WordBefore(CaretPosition) : layout.Previous(CaretPosition)),
                    extend);
                break;
            case Key.Right:
                MoveCaret(
                    new(HasSelection && !extend ? SelectionEnd : byWord ? WordAfter(CaretPosition) : layout.Next(CaretPosition)), extend);
                break;
            case Key.Up or Key.Down:
                var place = layout.CaretArea(caret).Center;
                MoveCaret(layout.CaretOnLine(layout.LineOf(caret) + (key == Key.Up ? -1 : 1), place.X), extend);
                break;
            case Key.Home:
                MoveCaret(byWord ? new(0) : layout.LineStart(layout.LineOf(caret)), extend);
                break;
            case Key.End:
                MoveCaret(byWord ? new(_text.Length) : layout.LineEnd(layout.LineOf(caret)), extend);
                break;
            case Key.Backspace:
                Delete(byWord ? WordBefore(CaretPosition) : layout.Previous(CaretPosition));
                break;
            case Key.Delete:
                Delete(byWord ? WordAfter(CaretPosition) : layout.Next(CaretPosition));
                break;
            case Key.Enter when LineType == LineType.MultiLineNewline:
                Insert("\n");
                break;
            // Held a little too long, it would also answer what the first press has led to.
            case Key.Enter when isRepeat:
            // Meant as a line break. If it ended the editing, the next one would press the dialog's main button.
            case Key.Enter when LineType == LineType.MultiLineSubmit && EnterButton is null && HasEnterAction:
                break;
            // The form isn't complete yet, and its main button would refuse or drop what has been typed.
            case Key.Enter when EnterButton is null && FormFields()[^1].EnterButton is not null:
                SelectNext(back: false);
                break;
            case Key.Enter:
                World.Part<PointerEvents>().Select(null);
                if (EnterButton.Live() is { Object: { IsActivated: true } button })
                    World.Part<PointerEvents>().Send(button, PointerEventKind.Click, new());
                break;
            case Key.Tab:
                SelectNext(back: extend);
                break;
            case Key.A when byWord:
                SelectText(0, _text.Length);
                break;
            case Key.C or Key.X when byWord && HasSelection && !IsSecret:
                World.Input.Clipboard.Text = _text[SelectionStart..SelectionEnd];
                if (key == Key.X) ReplaceSelection("");
                break;
            case Key.V when byWord:
                Insert(World.Input.Clipboard.Text);
                break;
        }
    }

    /// <summary>Whether Enter does something here once nothing is edited. On a page it doesn't.</summary>
    bool HasEnterAction => World.Part<KeyFocus>().Top?.EnterAction is not null;

    /// <summary>Selects the next or previous field of the form.</summary>
    void SelectNext(bool back)
    {
        var fields = FormFields();
        int next = fields.IndexOf(this) + (back ? -1 : 1);
        World.Part<PointerEvents>().Select(fields[(next + fields.Count) % fields.Count].Object);
    }

    /// <summary>The fields under the nearest ancestor that has several; only this one if there is none.</summary>
    List<TextField> FormFields()
    {
        for (var form = Object.Parent; form is not null; form = form.Parent)
        {
            var fields = form.GetAllInChildren<TextField>(onlyActive: true);
            fields.RemoveAll(field => !field.IsInteractable);
            if (fields.Count > 1) return fields;
        }
        return [this];
    }

    void MoveCaret(Caret caret, bool extend)
    {
        // The label may still show a composition that was dropped in this frame.
        (CaretPosition, _caretAtLineEnd) = (Math.Min(caret.Index, _text.Length), caret.AtLineEnd);
        if (!extend) SelectionAnchorPosition = CaretPosition;
        _caretMoved = World.Clock.UnscaledTime;
    }

    void Delete(int to)
    {
        if (ReadOnly) return;
        if (!HasSelection) SelectionAnchorPosition = Math.Min(to, _text.Length);
        if (HasSelection) ReplaceSelection("");
    }

    /// <summary>
    /// Replaces the selection with what the content type and the character limit let in. If that is nothing, the selection stays: the
    /// clipboard may hold a picture.
    /// </summary>
    void Insert(string added)
    {
        string before = _text[..SelectionStart], after = _text[SelectionEnd..];
        int remaining = CharacterLimit > 0 ? Math.Max(0, CharacterLimit - before.Length - after.Length) : int.MaxValue;
        added = Allowed(added, before, after, remaining);
        if (added != "") ReplaceSelection(added);
    }

    void ReplaceSelection(string added)
    {
        if (ReadOnly) return;
        int start = SelectionStart;
        string text = _text[..start] + added + _text[SelectionEnd..];
        bool isSame = text == _text;
        _text = text;
        MoveCaret(new Caret(start + added.Length), extend: false);
        if (isSame) return;
        Show();
        ValueChanged.Invoke(text);
    }

    int WordBefore(int index)
    {
        while (index > 0 && IsBetweenWords(index - 1)) index--;
        while (index > 0 && !IsBetweenWords(index - 1)) index--;
        return index;
    }

    int WordAfter(int index)
    {
        while (index < _text.Length && !IsBetweenWords(index)) index++;
        while (index < _text.Length && IsBetweenWords(index)) index++;
        return index;
    }

    /// <summary>
    /// Chinese has no blanks: if words didn't end at punctuation and emoji too, a whole text would be one. A secret text is one word, so
    /// that the caret doesn't tell what is in it.
    /// </summary>
    bool IsBetweenWords(int index) => !IsSecret && !char.IsLetterOrDigit(_text, index);
}
