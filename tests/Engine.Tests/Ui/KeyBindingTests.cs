/*
 * Sends digit key events to a button with a KeyBinding, in an overlay and in a camera canvas, and
 * checks its clicks, its pressed state and the hint added below it.
 */
namespace Kelvarin.Engine.Tests;

public sealed class KeyBindingTests : UiWorld
{
    [Theory, InlineData(CanvasMode.Overlay), InlineData(CanvasMode.Camera)]
    public void A_key_clicks_once_and_holds_its_button_unless_that_is_covered(CanvasMode mode)
    {
        var canvas = Root.Get<Canvas>()!;
        (canvas.RenderMode, canvas.WorldCamera) = (mode, new SceneObject("camera").Add<Camera>());
        Draw();
        var button = Add<Button>("fire", Root, new(100, 100, 200, 200));
        button.Object.Require<Image>();
        button.Object.Add(new KeyBinding { Key = Key.Digit1 });
        int clicks = 0;
        button.Clicked.Add(() => clicks++);

        Feed(InputEvent.KeyDown(Key.Digit1));
        // A repeated key down must not count as a second click.
        Feed(InputEvent.KeyDown(Key.Digit1, isRepeat: true));
        Assert.Equal((1, ControlState.Pressed), (clicks, button.State));
        Feed(InputEvent.KeyUp(Key.Digit1));
        Assert.NotEqual(ControlState.Pressed, button.State);

        // The dialog is as large as the screen, so the button lies under it and the key stays
        // without effect.
        var dialog = Add<Button>("dialog", Root, new(0, 0, 1080, 1920)).Object;
        dialog.Require<Image>();
        Feed(InputEvent.KeyDown(Key.Digit1), InputEvent.KeyUp(Key.Digit1));
        Assert.Equal(1, clicks);

        // The hint waits until the player can use the key.
        Frames(300);
        // The hint is the only child; 300 frames don't use it up while the button is covered, but
        // they do once the dialog is gone.
        Assert.Single(button.Object.Children);
        dialog.Destroy();
        Frames(300);
        Assert.Empty(button.Object.Children);
    }
}
