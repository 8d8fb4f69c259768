/*
 * Turns steps into keyboard events fed to the world's input. Text goes to the focused field as
 * typed characters, while keys go down and up as separate events with frames between them. Press
 * is a Hold of no length, and Hold is built from Down and Up, which scripts can also use singly to
 * keep a key pressed over other steps.
 */
using System.Collections;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Keys and typed text.</summary>
sealed class KeyboardSteps(Driver driver)
{
    [Step("type TEXT...", "types into the text field that has the focus")]
    public IEnumerable Type(string text)
    {
        yield return driver.Until(HasField);
        // Runes keep a character beyond 16 bits, such as an emoji, in one event instead of two
        // halves. The whole text is fed within one frame.
        foreach (var character in text.EnumerateRunes()) driver.World.Input.Feed(InputEvent.Typed(character.ToString()));
        yield return null;
    }

    [Step("type over TEXT...", "the same, in place of all that the field holds")]
    public IEnumerable TypeOver(string text)
    {
        yield return driver.Until(HasField);
        // Control+A selects the content, so that the first typed character replaces it. With an
        // empty text nothing is typed and the content stays.
        driver.World.Input.Feed(InputEvent.KeyDown(Key.A, KeyModifiers.Control));
        driver.World.Input.Feed(InputEvent.KeyUp(Key.A));
        yield return Type(text);
    }

    string? HasField() => driver.World.Input.TextEntry is null ? "no text field has the focus: tap one first" : null;

    /// <summary>
    /// Even with 0 seconds the key stays down for a frame, because Down yields after its event.
    /// </summary>
    [Step("key KEY", "presses a key for one frame: back, enter, left, w, 1 and so on")]
    public IEnumerable Press(Key key) => Hold(key, 0);

    [Step("key hold KEY SECONDS", "holds it, in the game's time")]
    public IEnumerable Hold(Key key, double seconds)
    {
        yield return Down(key);
        yield return driver.Delay(seconds);
        yield return Up(key);
    }

    [Step("key down KEY", "holds it during the following steps")]
    public IEnumerable Down(Key key)
    {
        yield return driver.Until(driver.IsSceneShown);
        driver.World.Input.Feed(InputEvent.KeyDown(key));
        yield return null;
    }

    [Step("key up KEY", "releases it")]
    public IEnumerable Up(Key key)
    {
        // Unlike Down, this doesn't wait for a scene, so a held key can be released at any time.
        driver.World.Input.Feed(InputEvent.KeyUp(key));
        yield return null;
    }
}
