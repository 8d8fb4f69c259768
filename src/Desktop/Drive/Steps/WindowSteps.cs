/*
 * Changes the window's state as a user would, and saves what it shows. The drawing switches only
 * set a flag in the driver's state, while minimizing and restoring feed focus events to the input
 * and pause or unpause the world.
 */
using System.Collections;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>Screenshots, drawing and the window's size.</summary>
sealed class WindowSteps(Driver driver)
{
    /// <summary>Long enough for the transitions that the previous step has started.</summary>
    const double SettleSeconds = 0.5;

    [Step("shot FILE", "saves a PNG screenshot half a second later")]
    public IEnumerable Shot(string file)
    {
        yield return driver.Delay(SettleSeconds);
        ShotNow(file);
    }

    [Step("shot FILE now", "saves one of this frame")]
    public void ShotNow(string file) => driver.Visit.SaveScreenshot(file);

    [Step("draw always", "draws all the time from here on, as the game does for a player")]
    public void DrawAlways() => driver.State.DrawsEveryFrame = true;

    [Step("draw on demand", "draws only for screenshots again")]
    public void DrawOnDemand() => driver.State.DrawsEveryFrame = false;

    [Step("minimize", "hides the window, which also takes the keyboard focus away")]
    public void Minimize()
    {
        // Focus is lost before the pause and regained after it ends, so restoring undoes these two
        // steps in reverse order.
        driver.World.Input.Feed(InputEvent.FocusLost);
        driver.World.SetPaused(true);
    }

    [Step("restore", "shows it again")]
    public void Restore()
    {
        driver.World.SetPaused(false);
        driver.World.Input.Feed(InputEvent.FocusGained);
    }

    [Step("size WxH", "resizes the window")]
    public IEnumerable Resize(string size)
    {
        var (width, height) = Options.ParseSize(size) ?? throw new StepException($"\"{size}\" should be a size such as 540x960");
        driver.Visit.Window.Resize(width, height);
        // Draws right after the resize; the step then gives the game one frame at the new size.
        driver.Visit.Draw();
        yield return null;
    }
}
