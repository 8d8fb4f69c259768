using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Plays a video file into a texture and its sound through an audio source. One that can't be shown ends in the next frame, so whoever
/// waits for the end goes on.
/// </summary>
public sealed partial class VideoPlayer : Component
{
    /// <summary>Sound and picture may be so far apart before the picture follows, in seconds.</summary>
    const double Tolerance = 0.08;

    VideoFrameQueue? _reel;
    double _time;
    int _shown;
    bool _isPaused;

    [Stored] public bool IsLooping { get; set; }

    /// <summary>What the sound goes to; none: it isn't heard.</summary>
    [Stored] public AudioSource? Audio { get; set; }

    /// <summary>The file. Another one stops what plays.</summary>
    public string Source
    {
        get;
        set
        {
            if (field == value) return;
            Stop();
            field = value;
        }
    } = "";

    /// <summary>Gets the pictures, in its own size. It belongs to whoever sets it.</summary>
    public Texture? Target { get; set; }

    /// <summary>The last picture was shown, or there is none. Of a loop only when it has no picture at all.</summary>
    public Signal Ended { get; } = new();

    public bool IsPlaying => _reel is not null && !_isPaused;

    /// <summary>
    /// Pictures shown since the start. 0 tells that there is nothing to see yet, and at the end that there was nothing at all.
    /// </summary>
    public int FramesShown => _shown;

    /// <summary>Goes on after a pause, else begins at the start.</summary>
    public void Play()
    {
        _isPaused = false;
        if (_reel is null) Begin();
        else Audio?.Play();
    }

    public void Pause()
    {
        _isPaused = true;
        Audio?.Pause();
    }

    public void Stop()
    {
        _reel?.Dispose();
        _reel = null;
        (_time, _shown, _isPaused) = (0, 0, false);
        if (Audio.Live() is not { } audio) return;
        audio.Stop();
        audio.Clip = null;
    }

    void Begin()
    {
        if (Target is null) throw new InvalidOperationException($"{this} has no texture to play into");
        (_time, _shown) = (0, 0);
        _reel = new VideoFrameQueue(World.Part<Videos>().Open, Source, Target.Width, Target.Height);
    }

    protected override void OnFrame()
    {
        if (_reel is null || _isPaused) return;
        // The clock starts with the first picture.
        if (_shown > 0) Advance();
        else if (_reel.HasFrame) StartSound();
        while (_shown <= _time * VideoFile.FrameRate && _reel.Next() is { } picture)
        {
            // Those that are late are passed over.
            if (++_shown > _time * VideoFile.FrameRate || !_reel.HasFrame) Show(picture);
            _reel.Return(picture);
        }
        if (_reel.IsFinished) Finish();
    }

    void Advance()
    {
        _time += World.Clock.UnscaledDelta;
        if (Audio is { IsPlaying: true } audio && Math.Abs(audio.Position - _time) > Tolerance) _time = audio.Position;
    }

    void StartSound()
    {
        if (Audio is null || _reel!.Sound is not { } sound) return;
        Audio.Clip = sound;
        Audio.Play();
    }

    void Show(byte[] picture)
    {
        if (Target is not { IsDestroyed: false } target) return;
        picture.CopyTo(target.Pixels, 0);
        target.Changed(0, target.Height);
    }

    void Finish()
    {
        int shown = _shown;
        Stop();
        if (IsLooping && shown > 0)
        {
            Begin();
            return;
        }
        _shown = shown;
        Ended.Invoke();
    }

    protected override void OnDisable() => Stop();
}
