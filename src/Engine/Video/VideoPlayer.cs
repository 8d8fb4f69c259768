using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Plays a video file into a texture and its audio through a source. A video that can't be decoded ends in the next frame, so code that
/// waits for the end continues.
/// </summary>
public sealed partial class VideoPlayer : Component
{
    /// <summary>Seconds that audio and video may drift apart before the video is resynchronized.</summary>
    const double Tolerance = 0.08;

    VideoFrameQueue? _frames;
    double _time;
    int _shown;
    bool _isPaused;

    [Stored] public bool IsLooping { get; set; }

    /// <summary>The source that plays the audio track; null for silence.</summary>
    [Stored] public AudioSource? Audio { get; set; }

    /// <summary>The video file. Setting another one stops playback.</summary>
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
    [Stored] public Texture? Target { get; set; }

    /// <summary>Raised after the last frame, or if the video can't be decoded. A looping video raises it only in the latter case.</summary>
    public Signal Ended { get; } = new();

    public bool IsPlaying => _frames is not null && !_isPaused;

    /// <summary>Frames shown since the start. If it is still 0 at the end, the video couldn't be decoded.</summary>
    public int FramesShown => _shown;

    /// <summary>Resumes after a pause; otherwise plays from the start.</summary>
    public void Play()
    {
        _isPaused = false;
        if (_frames is null) Begin();
        else Audio?.Play();
    }

    public void Pause()
    {
        _isPaused = true;
        Audio?.Pause();
    }

    public void Stop()
    {
        _frames?.Dispose();
        _frames = null;
        (_time, _shown, _isPaused) = (0, 0, false);
        if (Audio.Live() is not { } audio) return;
        audio.Stop();
        audio.Clip = null;
    }

    void Begin()
    {
        if (Target is null) throw new InvalidOperationException($"{this} has no texture to play into");
        (_time, _shown) = (0, 0);
        _frames = new VideoFrameQueue(World.Part<Videos>().Open, Source, Target.Width, Target.Height);
    }

    protected override void OnFrame()
    {
        if (_frames is null || _isPaused) return;
        // The clock starts with the first frame.
        if (_shown > 0) Advance();
        else if (_frames.HasFrame) StartSound();
        while (_shown <= _time * VideoFile.FrameRate && _frames.Next() is { } picture)
        {
            // Late frames are dropped.
            if (++_shown > _time * VideoFile.FrameRate || !_frames.HasFrame) Show(picture);
            _frames.Return(picture);
        }
        if (_frames.IsFinished) Finish();
    }

    void Advance()
    {
        _time += World.Clock.UnscaledDelta;
        if (Audio is { IsPlaying: true } audio && Math.Abs(audio.Position - _time) > Tolerance) _time = audio.Position;
    }

    void StartSound()
    {
        if (Audio is null || _frames!.Sound is not { } sound) return;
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
