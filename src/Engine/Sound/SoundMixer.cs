using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>
/// Mixes all playing sounds. The audio device pulls the mix on its own thread. Without a device, or when it stalls, sounds advance by the
/// real-time clock and still end on time.
/// </summary>
public sealed class SoundMixer : WorldPart
{
    /// <summary>Sample rate of the stereo mix.</summary>
    public const int Frequency = 48000;

    /// <summary>Volume changes are ramped over this many frames, to avoid clicks.</summary>
    const int Block = 256;

    /// <summary>The level of one sound at full volume, relative to the device's maximum.</summary>
    const float Headroom = 0.7f;

    /// <summary>Seconds without a callback after which the device counts as lost.</summary>
    const double DeviceTimeout = 0.25;

    /// <summary>More sounds at once would only be noise.</summary>
    const int MostHeard = 32;

    readonly Lock _mixing = new();

    /// <summary>The most important ones come first, and newer ones before older ones.</summary>
    readonly List<Playback> _playing = [];
    readonly float[] _discarded = new float[Block * 2];
    double _owed;
    int _questions;
    bool _isAlone = true;

    /// <summary>The master volume. Sources can ignore it.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Holds all sounds of the scene while the game is paused, except of sources that ignore it. A scene switch ends it.</summary>
    public bool IsPaused { get; set; }

    internal List<AudioListener> Listeners { get; } = [];

    public Microphone Microphone { get; set; } = new();

    /// <summary>Called by the device: fills the span with interleaved stereo samples. Doesn't allocate.</summary>
    public void Mix(Span<float> samples)
    {
        Interlocked.Increment(ref _questions);
        lock (_mixing)
        {
            samples.Clear();
            var frames = MemoryMarshal.Cast<float, Vector2>(samples);
            for (int at = 0; at < frames.Length; at += Block) MixBlock(frames[at..Math.Min(at + Block, frames.Length)]);
        }
    }

    /// <summary>Returns the names of the clips that can be heard right now; several times for one that plays several times.</summary>
    public string[] GetAudible()
    {
        lock (_mixing) return [.. _playing.Where(sound => sound.IsAudible).Select(sound => sound.Clip.Name)];
    }

    internal void Start(Playback playback)
    {
        lock (_mixing)
        {
            int at = 0;
            while (at < _playing.Count && _playing[at].Priority < playback.Priority) at++;
            _playing.Insert(at, playback);
        }
    }

    internal void Seek(Playback playback, long frame)
    {
        lock (_mixing) playback.Seek(frame);
    }

    /// <summary>Advances at the start of the frame, so that a new sound isn't charged the time before it started.</summary>
    protected internal override void OnInput()
    {
        _owed += World.Clock.UnscaledDelta * (double)Frequency;
        if (Interlocked.Exchange(ref _questions, 0) > 0)
        {
            (_isAlone, _owed) = (false, 0);
            return;
        }
        if (!_isAlone && _owed < DeviceTimeout * Frequency) return;
        _isAlone = true;
        lock (_mixing)
        {
            for (; _owed >= 1; _owed -= Math.Min(Block, (int)_owed))
                MixBlock(MemoryMarshal.Cast<float, Vector2>(_discarded.AsSpan(0, Math.Min(Block, (int)_owed) * 2)));
        }
    }

    protected internal override void OnSceneActivated() => IsPaused = false;

    protected internal override void OnDispose()
    {
        lock (_mixing) _playing.Clear();
    }

    void MixBlock(Span<Vector2> frames)
    {
        for (int i = _playing.Count - 1; i >= 0; i--)
        {
            _playing[i].IsHeard = i < MostHeard;
            _playing[i].Mix(frames);
            if (_playing[i].IsFinished) _playing.RemoveAt(i);
        }
        foreach (ref var frame in frames) frame = new(Limit(frame.X * Headroom), Limit(frame.Y * Headroom));
    }

    /// <summary>A soft limiter: compresses peaks instead of clipping them.</summary>
    static float Limit(float sample)
    {
        const float free = 0.8f;
        float size = Math.Abs(sample);
        return size <= free ? sample : MathF.CopySign(free + (1 - free) * MathF.Tanh((size - free) / (1 - free)), sample);
    }
}
