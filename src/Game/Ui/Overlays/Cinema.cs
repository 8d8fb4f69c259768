namespace Kelvarin.Game;

/// <summary>Shows a film over the whole screen until it ends or the player taps it. It belongs on the part "cinema".</summary>
public sealed partial class Cinema : Component
{
    VideoPlayer _film = null!;
    RawImage _screen = null!;

    /// <summary>Returns the cinema that shows this player's films.</summary>
    public static Cinema Of(VideoPlayer player) => player.Object.GetInParents<Cinema>()!;

    /// <summary>Plays a film from its start, as loud as the music, which waits meanwhile.</summary>
    public void Play(string file)
    {
        Object.IsActive = true;
        _film.Stop();
        _film.Source = file;
        if (AudioManager.IsReady)
        {
            AudioManager.MatchMusic(_film.Get<AudioSource>()!);
            AudioManager.HoldMusic(_film);
        }
        _film.Play();
    }

    protected override void OnCreate()
    {
        _film = Object.GetInChildren<VideoPlayer>()!;
        _screen = _film.Get<RawImage>()!;
        _screen.Texture = _film.Target = Own(new Texture("film", 1280, 720));
        _film.Ended.Add(VideoExtension.NotifyIfNotShown);
        _film.Ended.Add(_ => Close());
        Get<Button>()!.Clicked.Add(Close);
    }

    /// <summary>The screen is dark until the film has its first picture.</summary>
    protected override void OnFrame() => _screen.IsEnabled = _film.FramesShown > 0;

    /// <summary>Also when the page below is left: a film that was interrupted doesn't go on.</summary>
    protected override void OnDisable()
    {
        _screen.IsEnabled = false;
        if (AudioManager.IsReady) AudioManager.ResumeMusic(_film);
        Close();
    }

    void Close() => Object.IsActive = false;
}
