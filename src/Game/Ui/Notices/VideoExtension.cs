namespace Kelvarin.Game;

public static class VideoExtension
{
    /// <summary>Plays a film from its start, silently if the player has muted the music, which waits until <see cref="EndFilm"/>.</summary>
    public static void BeginFilm(this VideoPlayer player, string file)
    {
        player.Stop();
        player.Source = file;
        player.Get<AudioSource>()?.IsMuted = PlayerPersistent.Current is { MusicMute: true };
        if (AudioManager.IsReady) AudioManager.HoldMusic(player);
        player.Play();
    }

    /// <summary>Stops the film, if it still runs, and resumes the music.</summary>
    public static void EndFilm(this VideoPlayer player)
    {
        player.Stop();
        if (AudioManager.IsReady) AudioManager.ResumeMusic(player);
    }

    /// <summary>Call this when a film ends: tells the player if it couldn't be shown.</summary>
    public static void NotifyIfNotShown(this VideoPlayer film)
    {
        if (film.FramesShown == 0) FlyTip.Refuse("这台电脑放不了影片，装上 ffmpeg 再来看吧");
    }
}
