namespace Kelvarin.Engine.Tests;

public sealed class KeyBindingTests : UiWorld
{
    [Fact]
    public void A_key_clicks_once_and_holds_its_button_unless_that_is_covered()
    {
        var button = Add<Button>("fire", Root, new(100, 100, 200, 200));
        button.Object.Require<Image>();
        button.Object.Add(new KeyBinding { Key = Key.Digit1 });
        int clicks = 0;
        button.Clicked.Add(() => clicks++);

        Feed(InputEvent.KeyDown(Key.Digit1));
        Feed(InputEvent.KeyDown(Key.Digit1, isRepeat: true));
        Assert.Equal((1, ControlState.Pressed), (clicks, button.State));
        Feed(InputEvent.KeyUp(Key.Digit1));
        Assert.NotEqual(ControlState.Pressed, button.State);

        Add<Button>("dialog", Root, new(0, 0, 1080, 1920)).Object.Require<Image>();
        Feed(InputEvent.KeyDown(Key.Digit1), InputEvent.KeyUp(Key.Digit1));
        Assert.Equal(1, clicks);

        Frames(300);
        Assert.Empty(button.Object.Children);
    }
}
