namespace Kelvarin.Game;

/// <summary>Says in the middle of the board which skill or mark is acting. The battle doesn't wait for it to be read.</summary>
public sealed partial class SkillCaption : Widget
{
    const float FadeTime = 0.15f;

    readonly TimerValueRef _hideTimer = new();

    [Stored] Label _title, _text;
    [Stored] CanvasGroup _group;

    public void Display(string title, Color color, string text)
    {
        Show();
        (_title.Text, _title.Color, _text.Text) = (title, color, text);
        _group.KillTweens();
        _group.FadeTo(1, FadeTime);
        _hideTimer.Stop();
        this.AddTimer(TextHelper.ReadingTime(text) + FadeTime, FadeOut, valueRef: _hideTimer);
    }

    public void FadeOut()
    {
        if (!IsVisible) return;
        _hideTimer.Stop();
        _group.KillTweens();
        _group.FadeTo(0, FadeTime).OnComplete(Hide);
    }
}
