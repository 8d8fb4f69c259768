namespace Kelvarin.Game;

/// <summary>A hint that stands briefly above the button that was refused.</summary>
public partial class IdentifyMessageBox : Widget
{
    const float ScreenMargin = 24;

    [Stored] RectTransform _rect;
    [Stored] Label _text;
    [Stored] float _padding;

    readonly TimerValueRef _hideTimer = new();

    /// <summary>A newer message replaces the one shown, and gets its full time.</summary>
    public void ShowMessage(RectTransform target, string content, float showTime)
    {
        Hide();
        _hideTimer.Stop();
        _text.Text = content;
        float width = _text.Layout.PreferredWidth + 2 * _padding;
        _rect.SizeDelta = _rect.SizeDelta with { X = width };
        // It stays a child of the window, so that the list's mask doesn't cut it, and is kept within the screen.
        float edge = width / 2 + ScreenMargin;
        var position = target.Position;
        _rect.Position = new(Math.Clamp(position.X, edge, CanvasHelper.ScreenWidth - edge), position.Y + target.Height / 2, 0);
        Show();
        AudioManager.Play(AudioChannelType.Foreground, "sound_refuse");
        this.AddTimer(showTime, Hide, valueRef: _hideTimer);
    }
}
