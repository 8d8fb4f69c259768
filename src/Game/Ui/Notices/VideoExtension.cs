namespace Kelvarin.Game;

public static class VideoExtension
{
    /// <summary>Listens to <see cref="VideoPlayer.Ended"/>: tells the player if the film couldn't be shown.</summary>
    public static void NotifyIfNotShown(bool wasShown)
    {
        if (!wasShown) FlyTip.Refuse("这台电脑放不了影片，装上 ffmpeg 再来看吧");
    }
}
