namespace Kelvarin.Game;

public static class VideoExtension
{
    /// <summary>Call this when a film ends: tells the player if it couldn't be shown.</summary>
    public static void NotifyIfNotShown(this VideoPlayer film)
    {
        if (film.FramesShown == 0) FlyTip.Show("这台电脑放不了影片，装上 ffmpeg 再来看吧");
    }
}
