namespace Kelvarin.Game;

/// <summary>
/// A short advert of our own, marked as a test. It stands in for an advert service wherever watching one earns something.
/// </summary>
public partial class AdvertPopup : AssetRootWidget
{
    [Stored] int _seconds;
    [Stored] Label _countDown;
    [Stored] Image _progress;
    [Stored] Button _closeBtn;

    bool _isSkipped;

    /// <summary>
    /// Plays the advert. Returns false if the player closed it early, if the connection was lost, or if it is already playing.
    /// </summary>
    public static async CoroutineTask<bool> PlayAsync()
    {
        var popup = CanvasHelper.Popup<AdvertPopup>();
        return !popup.Object.IsActive && await popup.Play();
    }

    protected override void OnCreate() => _closeBtn.Clicked.Add(() => _isSkipped = true);

    async CoroutineTask<bool> Play()
    {
        (_isSkipped, _progress.FillAmount) = (false, 0);
        Object.MoveToFront();
        Show();
        var progress = _progress.FillTo(1, _seconds).Ease(Ease.Linear);
        int shown = 0;
        while (progress.IsPlaying && !_isSkipped)
        {
            int left = (int)MathF.Ceiling((1 - _progress.FillAmount) * _seconds);
            if (left != shown) _countDown.Text = string.Format(Helper.getCfg<StringCfg>(this).AdCountDownFmt, shown = left);
            await AwaiterHelper.Yield;
            if (IsDestroyed) return false;
            // The server could no longer credit what the advert earns.
            _isSkipped |= !Gate.IsConnected;
        }
        progress.Kill();
        Hide();
        return !_isSkipped;
    }
}
