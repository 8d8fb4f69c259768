using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>
/// Plays one clip, plus any number of one-shot sounds. Sounds take their normal time even when muted or without a device.
/// </summary>
public partial class AudioSource : Component
{
    readonly List<Playback> _sounds = [];
    Playback? _main;

    /// <summary>The clip to play. Setting another one stops playback.</summary>
    [Stored]
    public SoundClip? Clip
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            End(_main);
        }
    }

    [Stored] public float Volume { get; set; } = 1;

    /// <summary>Playback rate: 2 is twice as fast and an octave higher.</summary>
    [Stored] public float Pitch { get; set; } = 1;

    [Stored] public bool Loop { get; set; }

    /// <summary>Silences the source without pausing it.</summary>
    [Stored] public bool IsMuted { get; set; }

    /// <summary>Starts playing whenever the component is enabled or its object is activated.</summary>
    [Stored] public bool PlayOnEnable { get; set; }

    /// <summary>True while the clip or a one-shot sound is playing, muted or not; false while paused.</summary>
    public bool IsPlaying
    {
        get
        {
            foreach (var sound in _sounds)
                if (sound is { IsFinished: false, IsPaused: false }) return true;
            return false;
        }
    }

    /// <summary>Playback position in seconds; 0 when stopped. Setting it seeks a playing or paused clip.</summary>
    public float Position
    {
        get => _main is { IsFinished: false } main ? (float)main.Position / main.Clip.Frequency : 0;
        set
        {
            if (_main is { IsFinished: false } main)
                Mixer.Seek(main, Math.Clamp((long)(value * main.Clip.Frequency), 0, main.Clip.Frames));
        }
    }

    SoundMixer Mixer => World.Part<SoundMixer>();

    /// <summary>Resumes after a pause; otherwise plays the clip from its start.</summary>
    public void Play()
    {
        bool wasPaused = _main is { IsFinished: false, IsPaused: true };
        foreach (var sound in _sounds) sound.IsPaused = false;
        if (wasPaused) return;
        End(_main);
        if (Clip != null) _main = Begin(Clip, 1, canLoop: true);
    }

    /// <summary>Plays a one-shot sound on top of whatever is playing.</summary>
    public void PlayOnce(SoundClip clip, float volume = 1) => Begin(clip, volume, canLoop: false);

    public void Pause()
    {
        foreach (var sound in _sounds) sound.IsPaused = true;
    }

    public void Stop()
    {
        while (_sounds.Count > 0) End(_sounds[^1]);
    }

    protected override void OnEnable()
    {
        if (PlayOnEnable) Play();
    }

    protected override void OnDisable() => Stop();

    Playback Begin(SoundClip clip, float volume, bool canLoop)
    {
        _sounds.RemoveAll(static sound => sound.IsFinished);
        var sound = new Playback(this, clip, volume, canLoop);
        _sounds.Add(sound);
        Mixer.Start(sound);
        return sound;
    }

    void End(Playback? sound)
    {
        if (sound == null) return;
        sound.IsStopped = true;
        _sounds.Remove(sound);
        if (sound == _main) _main = null;
    }
}
