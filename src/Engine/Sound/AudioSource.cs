using System.Numerics;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>How a sound weakens beyond <see cref="AudioSource.MinDistance"/>.</summary>
public enum AudioRolloff
{
    /// <summary>Half as loud at twice the distance, as in nature.</summary>
    Logarithmic,

    /// <summary>Evenly, down to silence at <see cref="AudioSource.MaxDistance"/>.</summary>
    Linear,
}

/// <summary>
/// Plays one clip, plus any number of one-shot sounds. Sounds take their normal time even when muted or without a device.
/// </summary>
public partial class AudioSource : Component
{
    /// <summary>How far a sound moves to one side when it comes from there; the other ear still hears some of it.</summary>
    const float MostPan = 0.8f;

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

    /// <summary>Seconds in which a stopped or replaced sound fades out.</summary>
    [Stored] public float FadeOutTime { get; set; }

    /// <summary>Silences the source without pausing it.</summary>
    [Stored] public bool IsMuted { get; set; }

    /// <summary>From -1 (left) to 1 (right).</summary>
    [Stored] public float PanStereo { get; set; }

    /// <summary>0 sounds the same everywhere; 1 comes from its place, as the <see cref="AudioListener"/> hears it.</summary>
    [Stored] public float SpatialBlend { get; set; }

    /// <summary>World units up to which it has its full volume.</summary>
    [Stored] public float MinDistance { get; set; } = 1;

    /// <summary>World units beyond which it gets no quieter.</summary>
    [Stored] public float MaxDistance { get; set; } = 500;

    [Stored] public AudioRolloff RolloffMode { get; set; }

    /// <summary>From 0 to 256. When too many sounds play at once, those with the highest numbers aren't heard.</summary>
    [Stored] public int Priority { get; set; } = 128;

    /// <summary>Is heard whatever the <see cref="SoundMixer.Volume"/>.</summary>
    [Stored] public bool IgnoreListenerVolume { get; set; }

    /// <summary>Goes on during <see cref="SoundMixer.IsPaused"/>, as music and clicks do.</summary>
    [Stored] public bool IgnoreListenerPause { get; set; }

    /// <summary>Starts playing whenever the component is enabled or its object is activated.</summary>
    [Stored] public bool PlayOnAwake { get; set; }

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

    /// <summary>The share of the volume for the left and the right ear.</summary>
    internal Vector2 Balance { get; private set; } = Vector2.One;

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
        if (PlayOnAwake) Play();
    }

    protected override void OnDisable() => Stop();

    protected override void OnLateFrame()
    {
        if (_sounds.Count > 0) UpdateBalance();
    }

    void UpdateBalance()
    {
        float pan = PanStereo, nearness = 1;
        if (SpatialBlend > 0 && Mixer.Listeners is [var listener, ..])
        {
            var ear = listener.Transform;
            var offset = Vector3.Transform(Transform.Position - ear.Position, Quaternion.Inverse(ear.Rotation));
            float distance = offset.Length(), blend = Math.Min(SpatialBlend, 1);
            // Up close it is all around, so that passing it doesn't flip the sound from ear to ear.
            float side = offset.X / Math.Max(distance, Math.Max(MinDistance, 0.001f));
            pan = float.Lerp(pan, side * MostPan, blend);
            nearness = float.Lerp(1, NearnessAt(distance), blend);
        }
        Balance = nearness * Vector2.Clamp(new(1 - pan, 1 + pan), Vector2.Zero, Vector2.One);
    }

    float NearnessAt(float distance)
    {
        float nearest = Math.Max(MinDistance, 0.001f), farthest = Math.Max(MaxDistance, nearest + 0.001f);
        distance = Math.Clamp(distance, nearest, farthest);
        return RolloffMode == AudioRolloff.Linear ? (farthest - distance) / (farthest - nearest) : nearest / distance;
    }

    Playback Begin(SoundClip clip, float volume, bool canLoop)
    {
        _sounds.RemoveAll(static sound => sound.IsFinished);
        UpdateBalance();
        var sound = new Playback(this, Mixer, clip, volume, canLoop);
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
