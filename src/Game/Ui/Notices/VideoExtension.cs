namespace Kelvarin.Game;

public static class VideoExtension
{
    /// <summary>At the end of a film of which nothing was seen.</summary>
    public static void NotifyIfNotShown(this VideoPlayer film)
    {
        if (film.FramesShown == 0) FlyTip.Show("这台电脑放不了影片，装上 ffmpeg 再来看吧");
    }
}
