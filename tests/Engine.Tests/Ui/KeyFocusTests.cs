namespace Kelvarin.Engine.Tests;

public sealed class KeyFocusTests : UiWorld
{
    string _pressed = "";

    /// <summary>A dialog as large as the screen, with a button for each key.</summary>
    SceneObject AddDialog(string name, SceneObject parent)
    {
        var dialog = Add<Image>(name, parent, new(0, 0, 1080, 1920)).Object;
        var cancel = Add<Button>("cancel", dialog, new(100, 100, 200, 100));
        var confirm = Add<Button>("ok", dialog, new(400, 100, 200, 100));
        confirm.IsDefault = true;
        cancel.Clicked.Add(() => _pressed += $"{name} cancel, ");
        confirm.Clicked.Add(() => _pressed += $"{name} ok, ");
        dialog.Add(new KeyLayer { Back = [cancel] });
        return dialog;
    }

    string Press(params ReadOnlySpan<Key> keys)
    {
        _pressed = "";
        foreach (var key in keys) Feed(InputEvent.KeyDown(key), InputEvent.KeyDown(key, isRepeat: true), InputEvent.KeyUp(key));
        return _pressed;
    }

    [Fact]
    public void Only_what_is_drawn_on_top_gets_the_keys()
    {
        var window = AddDialog("window", Root);
        var popup = AddDialog("popup", Root);
        Assert.Equal("popup cancel, popup ok, ", Press(Key.Escape, Key.Enter));

        // What lies in the window belongs under the popup; a canvas that is sorted higher doesn't.
        var list = AddDialog("list", window);
        Assert.Equal("popup cancel, ", Press(Key.Escape));
        var canvas = list.Add<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, 10);
        Assert.Equal("list cancel, ", Press(Key.Escape));
        list.Destroy();

        // What fades out lets the keys through, as it does pointers.
        var group = popup.Add<CanvasGroup>();
        group.BlocksRaycasts = false;
        Assert.Equal("window ok, ", Press(Key.Enter));
        group.BlocksRaycasts = true;

        // A locked button isn't pressed, nor is anything below the dialog.
        foreach (var button in popup.GetAllInChildren<Button>()) button.Interactable = false;
        Assert.Equal("", Press(Key.Escape, Key.Enter));
        window.MoveToFront();
        Assert.Equal("window ok, ", Press(Key.Enter));
        window.IsActive = false;
        Assert.Equal("", Press(Key.Enter));
    }

    [Fact]
    public void A_press_answers_one_box_and_reaches_no_control_below_it()
    {
        var first = AddDialog("first", Root);
        var second = AddDialog("second", Root);
        second.IsActive = false;
        var jump = Add<Button>("jump", first, new(700, 100, 200, 100));
        first.Find("ok")!.Get<Button>()!.Clicked.Add(() => second.IsActive = true);
        Assert.True(KeyFocus.Reaches(jump));
        Assert.Equal("first ok, ", Press(Key.Enter));
        Assert.False(KeyFocus.Reaches(jump));
        Assert.True(KeyFocus.Reaches(second.Find("ok")!.Transform));

        // Enter in a text field may open a box, which waits for the next press.
        second.IsActive = false;
        var field = Add<TextField>("field", first, new(100, 400, 600, 100));
        field.TextComponent = Add<Label>("text", field.Object, new(0, 0, 600, 100));
        field.EnterButton = first.Find("ok")!.Get<Button>();
        field.Select();
        Assert.False(KeyFocus.Reaches(jump));
        Assert.Equal("first ok, ", Press(Key.Enter));
        Assert.Equal("second ok, ", Press(Key.Enter));
        second.IsActive = false;
        field.Select();
        Assert.Equal("first cancel, ", Press(Key.Escape));

        // One that opens while the player types doesn't wait.
        field.Select();
        second.IsActive = true;
        Assert.Equal("second ok, ", Press(Key.Enter));
    }

    [Fact]
    public void Enter_taps_a_dialog_without_a_default_button()
    {
        var dialog = AddDialog("dialog", Root);
        dialog.Add<EventTrigger>().On(PointerEventKind.Click).Add(_ => _pressed += "tap, ");
        Add<Button>("other", dialog, new(700, 100, 200, 100)).IsDefault = true;
        Assert.Equal("", Press(Key.Enter));
        foreach (var button in dialog.GetAllInChildren<Button>()) button.IsDefault = false;
        Assert.Equal("tap, ", Press(Key.Enter));

        // A waiting sign lies over it.
        Add<Image>("cover", Root, new(0, 0, 1080, 1920));
        Assert.Equal("", Press(Key.Enter));
    }
}
