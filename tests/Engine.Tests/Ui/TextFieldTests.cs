namespace Kelvarin.Engine.Tests;

public sealed class TextFieldTests : UiWorld
{
    readonly TextField _field;
    readonly List<string> _told = [];

    public TextFieldTests()
    {
        _field = Add<TextField>("field", Root, new(0, 100, 300, 100));
        _field.TextComponent = Add<Label>("text", _field.Object, new(20, 0, 260, 100));
        _field.TextComponent.FontSize = 40;
        _field.ValueChanged.Add(text => _told.Add(text));
        _field.EndEdit.Add(text => _told.Add($"end {text}"));
    }

    void Keys(KeyModifiers modifiers, params Key[] keys)
    {
        foreach (var key in keys) Feed(InputEvent.KeyDown(key, modifiers), InputEvent.KeyUp(key));
    }

    void Type(string text) => Feed(InputEvent.Typed(text));

    [Fact]
    public void Keys_edit_the_text_around_the_caret()
    {
        Type("nobody listens");
        Tap(new(150, 150));
        Assert.True(_field.IsEditing);
        Type("你好abc");
        Keys(KeyModifiers.None, Key.Left, Key.Left, Key.Backspace);
        Assert.Equal(("你好bc", 2), (_field.Text, _field.CaretPosition));
        Type("😀");
        Keys(KeyModifiers.None, Key.Backspace);
        Keys(KeyModifiers.Shift, Key.Home);
        Keys(KeyModifiers.Control, Key.X);
        Assert.Equal(("bc", "你好"), (_field.Text, World.Input.Clipboard.Text));
        Keys(KeyModifiers.None, Key.End);
        Keys(KeyModifiers.Control, Key.V, Key.V);
        Keys(KeyModifiers.Control, Key.A);
        Type("x");
        Keys(KeyModifiers.None, Key.Delete, Key.Left, Key.Delete, Key.Delete, Key.Backspace);
        Assert.Equal("", _field.Text);
        Keys(KeyModifiers.None, Key.Enter);
        Assert.Equal("end ", _told[^1]);
        Assert.Null(World.Input.TextEntry);
    }

    [Fact]
    public void Control_moves_and_deletes_whole_words()
    {
        _field.Text = "one two  three";
        Tap(new(150, 150));
        Keys(KeyModifiers.None, Key.End);
        Keys(KeyModifiers.Control, Key.Left, Key.Backspace);
        Assert.Equal(("one three", 4), (_field.Text, _field.CaretPosition));
        Keys(KeyModifiers.Control, Key.Home, Key.Right);
        Assert.Equal(4, _field.CaretPosition);
        Keys(KeyModifiers.Control, Key.Delete);
        Assert.Equal("one ", _field.Text);
    }

    [Theory]
    [InlineData("他说：「下雨了，带伞」。", "他说：「下雨了，", "下雨了，带伞」。")]
    [InlineData("下雨了,带伞!", "下雨了,", "带伞!")]
    [InlineData("吃火锅👨‍👩‍👧好开心❤️😋", "吃火锅👨‍👩‍👧", "好开心❤️😋")]
    [InlineData("明天 see you 后天see", "明天 see you ", "see you 后天see")]
    public void Words_end_at_punctuation_and_emoji_too(string text, string withoutLast, string withoutFirst)
    {
        _field.Text = text;
        Tap(new(150, 150));
        Keys(KeyModifiers.Control, Key.End, Key.Backspace);
        Assert.Equal(withoutLast, _field.Text);
        _field.Text = text;
        Keys(KeyModifiers.Control, Key.Home, Key.Delete);
        Assert.Equal(withoutFirst, _field.Text);
    }

    [Fact]
    public void A_password_is_one_word()
    {
        (_field.ContentType, _field.Text) = (ContentType.Password, "one two!3");
        Tap(new(150, 150));
        Keys(KeyModifiers.Control, Key.End, Key.Backspace);
        Assert.Equal("", _field.Text);
    }

    [Fact]
    public void The_first_change_replaces_an_atomic_text()
    {
        (_field.CharacterLimit, _field.Text, _field.IsAtomic) = (5, "abcde", true);
        _field.ValueChanged.Add(_ => _field.IsAtomic = false);
        Tap(new(150, 150));
        Keys(KeyModifiers.None, Key.Home);
        Type("a");
        Type("b");
        Assert.Equal("ab", _field.Text);
    }

    [Fact]
    public void What_cannot_be_inserted_leaves_the_selection()
    {
        (_field.ContentType, _field.Text) = (ContentType.IntegerNumber, "12345");
        Tap(new(150, 150));
        Keys(KeyModifiers.Control, Key.A);
        Type("a");
        // A picture has no text.
        foreach (string copied in new[] { "", "甲乙" })
        {
            World.Input.Clipboard.Text = copied;
            Keys(KeyModifiers.Control, Key.V);
        }
        Assert.Equal("12345", _field.Text);
        Type("6");
        Assert.Equal("6", _field.Text);
    }

    [Fact]
    public void Enter_sends_once_however_long_it_is_held_and_never_closes_an_unfinished_text()
    {
        _field.EnterButton = Add<Button>("send", Root, new(400, 100, 100, 100));
        _field.EnterButton.Clicked.Add(() =>
        {
            _told.Add($"sent {_field.Text}");
            _field.SetWithoutNotify("");
            _field.Select();
        });
        Tap(new(150, 150));
        Type("好");
        Feed(InputEvent.KeyDown(Key.Enter), InputEvent.KeyDown(Key.Enter, isRepeat: true));
        Feed(InputEvent.KeyDown(Key.Enter, isRepeat: true), InputEvent.KeyUp(Key.Enter));
        Assert.Equal(["好", "end 好", "sent 好"], _told);

        (_field.LineType, _field.EnterButton) = (LineType.MultiLineSubmit, null);
        var dialog = new KeyLayer();
        Root.Add(dialog);
        Type("一行");
        Keys(KeyModifiers.None, Key.Enter, Key.Enter);
        Type("还有");
        Assert.Equal("一行还有", _field.Text);

        // On a page, Enter has nothing to press, and confirms the text.
        dialog.Destroy();
        Keys(KeyModifiers.None, Key.Enter);
        Assert.Equal("end 一行还有", _told[^1]);
    }

    [Fact]
    public void Cancelling_restores_the_text_that_the_editing_began_with()
    {
        _field.Text = "小火龙";
        Assert.Null(_field.CancelAction);
        Tap(new(150, 150));
        Type("的");
        _field.CancelAction!();
        Assert.Equal(("小火龙", "end 小火龙", false), (_field.Text, _told[^1], _field.IsEditing));
    }

    [Fact]
    public void Up_and_down_keep_the_column()
    {
        (_field.LineType, _field.Text) = (LineType.MultiLineNewline, "一二三\n四\n五六七");
        Tap(new(150, 150));
        Keys(KeyModifiers.Control, Key.End);
        Keys(KeyModifiers.None, Key.Left, Key.Up);
        Assert.Equal(5, _field.CaretPosition);
        Keys(KeyModifiers.None, Key.Up, Key.Up);
        Assert.Equal(0, _field.CaretPosition);
        Keys(KeyModifiers.Shift, Key.Down);
        Type("x");
        Assert.Equal("x四\n五六七", _field.Text);
    }

    [Fact]
    public void Tab_goes_into_a_form_and_through_it_and_enter_sends_it()
    {
        var next = Add<TextField>("next", Root, new(0, 300, 300, 100));
        next.TextComponent = Add<Label>("text", next.Object, new(20, 0, 260, 100));
        Add<TextField>("locked", Root, new(0, 500, 300, 100)).Interactable = false;
        next.EnterButton = Add<Button>("send", Root, new(0, 700, 300, 100));
        next.EnterButton.Clicked.Add(() => _told.Add($"sent {_field.Text}{next.Text}"));
        Root.Add<KeyLayer>();
        Keys(KeyModifiers.None, Key.Tab);
        Feed(InputEvent.Typed("a"), InputEvent.KeyDown(Key.Tab), InputEvent.Typed("b"));
        Keys(KeyModifiers.None, Key.Tab);
        Type("c");
        // The first field has no button, so that Enter leads on from there.
        Keys(KeyModifiers.None, Key.Enter, Key.Enter);
        Assert.Equal(["a", "end a", "ac", "end ac", "sent acb"], _told);
    }

    [Fact]
    public void The_mouse_places_the_caret_and_selects()
    {
        _field.Text = "一二三四五";
        Tap(new(150, 150));
        // Characters are 40 wide and begin at 20.
        Tap(new(600, 600));
        Frames(60);
        Tap(new(102, 170));
        Assert.Equal(2, _field.CaretPosition);
        Frames(60);
        Drag(new(102, 170), new(182, 170));
        Feed(InputEvent.Release(new(182, 170)));
        Type("+");
        Assert.Equal("一二+五", _field.Text);
        Frames(60);
        Tap(new(102, 170));
        Tap(new(102, 170));
        Type("全部");
        Assert.Equal("全部", _field.Text);
    }

    [Fact]
    public void A_composition_shows_in_the_field_without_being_part_of_it()
    {
        Tap(new(150, 150));
        Type("我");
        Feed(InputEvent.Compose("ni'hao", 0, 2));
        Assert.Equal(("我", "我ni'hao"), (_field.Text, _field.TextComponent!.Text));
        // The list of the input method opens where the text stands.
        Assert.InRange(World.Input.TextEntry!.Value.Caret.X, 55, 65);
        Keys(KeyModifiers.None, Key.Backspace);
        Type("你好");
        Assert.Equal(("我你好", "我你好"), (_field.Text, _field.TextComponent.Text));
        Feed(InputEvent.Compose("ma"));
        Tap(new(800, 800));
        Assert.Equal(("我你好", "我你好"), (_field.Text, _field.TextComponent.Text));
    }

    [Fact]
    public void Editing_ends_before_the_tap_that_takes_the_focus_away()
    {
        var send = Add<Button>("send", Root, new(400, 100, 100, 100));
        send.Clicked.Add(() => _told.Add("sent"));
        send.Object.Add<EventTrigger>().On(PointerEventKind.Down).Add(_ => _told.Add("down"));
        Tap(new(150, 150));
        // In a slow frame the last character and the tap come together.
        Feed(InputEvent.Typed("嗨"), InputEvent.Press(new(450, 150)), InputEvent.Release(new(450, 150)));
        Assert.Equal(["嗨", "end 嗨", "down", "sent"], _told);

        Tap(new(150, 150));
        _field.Object.Add<CanvasGroup>().Interactable = false;
        Type("locked");
        Assert.Equal(("end 嗨", false), (_told[^1], _field.IsEditing));
        _field.Get<CanvasGroup>()!.Interactable = true;

        Tap(new(150, 150));
        _field.EndEdit.Add(_ => _field.Object.Destroy());
        _field.Object.IsActive = false;
        Assert.Equal("end 嗨", _told[^1]);
        Frames();
    }

    [Theory]
    [InlineData(ContentType.Standard, LineType.SingleLine, 5, "a\nb\u0001😀😀", "ab😀")]
    [InlineData(ContentType.Standard, LineType.SingleLine, 8, "ab👨‍👩‍👧", "ab")]
    [InlineData(ContentType.Standard, LineType.MultiLineNewline, 0, "a\r\nb", "a\nb")]
    [InlineData(ContentType.IntegerNumber, LineType.SingleLine, 0, "-1a-2.5", "-125")]
    [InlineData(ContentType.DecimalNumber, LineType.SingleLine, 0, "1.2.3", "1.23")]
    [InlineData(ContentType.Alphanumeric, LineType.SingleLine, 3, "a中-1b2", "a1b")]
    [InlineData(ContentType.Password, LineType.SingleLine, 0, "密😀x", "密x")]
    [InlineData(ContentType.Name, LineType.SingleLine, 0, " anne-marie  o'neil 3𠮷😀田", "Anne-Marie O'neil 𠮷田")]
    [InlineData(ContentType.EmailAddress, LineType.SingleLine, 0, "@李li..lei@home@x .cn", "li.lei@homex.cn")]
    public void Only_what_is_allowed_gets_in(ContentType content, LineType lines, int limit, string typed, string expected)
    {
        (_field.ContentType, _field.LineType, _field.CharacterLimit) = (content, lines, limit);
        Tap(new(150, 150));
        World.Input.Clipboard.Text = typed;
        Keys(KeyModifiers.Control, Key.V);
        Assert.Equal(expected, _field.Text);
        _field.SetWithoutNotify("");
        _field.Text = typed;
        Assert.Equal(expected, _field.Text);
    }

    [Fact]
    public void A_password_is_seen_by_nobody()
    {
        _field.ContentType = ContentType.Password;
        Tap(new(150, 150));
        Type("geheim");
        Keys(KeyModifiers.Control, Key.A, Key.C);
        Assert.Equal(("••••••", ""), (_field.TextComponent!.Text, World.Input.Clipboard.Text));
        Assert.True(World.Input.TextEntry!.Value.IsSecret);
        _field.ReadOnly = true;
        Keys(KeyModifiers.None, Key.Backspace);
        Assert.Equal("geheim", _field.Text);
    }

    [Fact]
    public void A_long_line_follows_its_caret()
    {
        Tap(new(150, 150));
        Type("一二三四五六七八九十");
        var caret = World.Input.TextEntry!.Value.Caret;
        Assert.InRange(caret.XMax, 270, 281);
        // What was hidden on the left comes back as the text becomes shorter.
        Keys(KeyModifiers.None, Key.Backspace, Key.Backspace);
        Assert.InRange(World.Input.TextEntry!.Value.Caret.XMax, 270, 281);
        Keys(KeyModifiers.None, Key.Home);
        Assert.InRange(World.Input.TextEntry!.Value.Caret.X, 15, 25);
        Assert.NotEmpty(Draw().Calls.ToArray());

        // Without the focus, the field shows the start, and a tap hits what is seen there.
        Tap(new(800, 800));
        Frames(60);
        Tap(new(102, 150));
        Assert.Equal(2, _field.CaretPosition);
    }

    [Fact]
    public void A_field_that_gets_the_focus_before_it_is_shown_can_be_written_in()
    {
        _field.Object.IsActive = false;
        _field.Select();
        _field.Object.IsActive = true;
        Type("好");
        Assert.Equal("好", _field.Text);

        // One that was locked then takes the next tap.
        _field.Interactable = false;
        _field.Select();
        _field.Interactable = true;
        Tap(new(290, 150));
        Type("的");
        Assert.Equal("好的", _field.Text);
    }

    [Fact]
    public void A_key_right_after_a_dropped_composition_stays_inside_the_text()
    {
        Tap(new(150, 150));
        Feed(InputEvent.Compose("nihao"));
        Feed(InputEvent.Compose(""), InputEvent.KeyDown(Key.End), InputEvent.Typed("a"));
        Assert.Equal("a", _field.Text);
    }
}
