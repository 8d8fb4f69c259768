/*
 * Turns touches into pushes and releases of the two flippers and the plunger, which are looked up
 * on the Manager at each event; without a Manager the touch is ignored. The left panel also runs a
 * countdown during which its reset button is disabled. It starts at the first frame and again with
 * each click on the button, and ends in ResetTimer, which the message panel also calls after a
 * revival to cut it short.
 */
namespace Kelvarin.Game.Pinball;

/// <summary>The touch area of the left flipper, and the button that resets the balls after a cool-down.</summary>
[StoredName("PinballLeftPanel")]
public sealed partial class LeftPanel : AssetNodeWidget, IPointerDown, IPointerUp
{
    [Stored] Button _resetBtn;
    [Stored] Image _circleFront;
    [Stored] Label _text;

    string[] _secondTexts = [];
    Routine? _countdown;

    static PinballManagerCfg Cfg => Manager.Instance!.ManagerCfg;

    public void OnPointerDown(PointerEvent e) => Manager.Instance?.LeftFlipper.OnPush();

    public void OnPointerUp(PointerEvent e) => Manager.Instance?.LeftFlipper.OnRelease();

    /// <summary>Makes the reset button ready at once.</summary>
    public void ResetTimer()
    {
        // A countdown that is still running would overwrite the ready look in its next frame.
        _countdown?.Stop();
        SetLook(1, Cfg.ResetColor);
        (_resetBtn.Interactable, _circleFront.FillAmount, _text.Text) = (true, 0, Cfg.ResetDesc);
    }

    protected override void OnCreate() => _resetBtn.Clicked.Add(OnResetClick);

    protected override void OnFirstFrame()
    {
        // The countdown's first index is ResetTime itself, hence the extra entry. The texts must
        // exist before the routine starts.
        _secondTexts = [.. Enumerable.Range(0, Cfg.ResetTime + 1).Select(second => $"{second}")];
        _countdown = Run(RefreshTimer());
    }

    void OnResetClick()
    {
        _countdown = Run(RefreshTimer());
        Manager.Instance!.ResetBalls();
    }

    IEnumerator<Wait> RefreshTimer()
    {
        _resetBtn.Interactable = false;
        SetLook(0, Color.White);
        int length = Cfg.ResetTime;
        // With a ResetTime of 0 the loop is skipped, and the button is ready at once.
        for (float time = 0; time < length; time += World.Clock.Delta)
        {
            _circleFront.FillAmount = 1 - time / length;
            // Rounds the remaining time up: of 10 seconds, time 0 shows "10" and time 9.5 shows
            // "1". Entry 0 is not reached.
            _text.Text = _secondTexts[length - (int)time];
            yield return Wait.Frame;
        }
        ResetTimer();
    }

    /// <summary>
    /// Index 0 is the look during the countdown, 1 the ready look.
    /// </summary>
    void SetLook(int index, Color color) =>
        (_text.Font, _text.FontSize, _text.Color) = (Cfg.ResetFonts[index].LoadFont(AssetRoot), Cfg.ResetFontSizes[index], color);
}

/// <summary>The touch area of the right flipper.</summary>
[StoredName("PinballRightPanel")]
public sealed partial class RightPanel : Component, IPointerDown, IPointerUp
{
    public void OnPointerDown(PointerEvent e) => Manager.Instance?.RightFlipper.OnPush();

    public void OnPointerUp(PointerEvent e) => Manager.Instance?.RightFlipper.OnRelease();
}

/// <summary>The touch area of the plunger. Sliding off it shoots too.</summary>
[StoredName("PinballStartPanel")]
public sealed partial class StartPanel : Component, IPointerDown, IPointerUp, IPointerExit
{
    public void OnPointerDown(PointerEvent e) => Manager.Instance?.StartKicker.OnPush();

    public void OnPointerUp(PointerEvent e) => Manager.Instance?.StartKicker.OnRelease();

    public void OnPointerExit(PointerEvent e) => OnPointerUp(e);
}
