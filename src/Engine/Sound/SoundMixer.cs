using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>
/// Adds up all running sounds. A sound device fetches the sum from a thread of its own; while there is none, or it has stopped
/// asking, the sounds run on by the game's real-time clock and end when they should.
/// </summary>
public sealed class SoundMixer : WorldPart
{
    /// <summary>Frames a second of the mix, which has two channels.</summary>
    public const int Frequency = 48000;

    /// <summary>Volumes change over this many frames, or one would hear them jump.</summary>
    const int Block = 256;

    /// <summary>One sound at full volume stays this far below the loudest that the device can play.</summary>
    const float Headroom = 0.7f;

    /// <summary>Seconds without a question from the device after which it counts as lost.</summary>
    const double Patience = 0.25;

    readonly Lock _mixing = new();
    readonly List<Playback> _playing = [];
    readonly float[] _unheard = new float[Block * 2];
    double _owed;
    float _volume = 1;
    int _questions;
    bool _isAlone = true;

    /// <summary>Of everything.</summary>
    public float Volume { get; set; } = 1;

    public Microphone Microphone { get; set; } = new();

    /// <summary>For the device: fills the span with the next frames, left and right in turn. Allocates nothing.</summary>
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

    internal void Start(Playback playback)
    {
        lock (_mixing) _playing.Add(playback);
    }

    internal void Seek(Playback playback, long frame)
    {
        lock (_mixing) playback.Seek(frame);
    }

    /// <summary>At the start of the frame, so that the time before a sound began is not taken from it.</summary>
    protected internal override void OnInput()
    {
        _owed += World.Clock.UnscaledDelta * (double)Frequency;
        if (Interlocked.Exchange(ref _questions, 0) > 0)
        {
            (_isAlone, _owed) = (false, 0);
            return;
        }
        if (!_isAlone && _owed < Patience * Frequency) return;
        _isAlone = true;
        lock (_mixing)
        {
            for (; _owed >= 1; _owed -= Math.Min(Block, (int)_owed))
                MixBlock(MemoryMarshal.Cast<float, Vector2>(_unheard.AsSpan(0, Math.Min(Block, (int)_owed) * 2)));
        }
    }

    protected internal override void OnDispose()
    {
        lock (_mixing) _playing.Clear();
    }

    void MixBlock(Span<Vector2> frames)
    {
        for (int i = _playing.Count - 1; i >= 0; i--)
        {
            _playing[i].Mix(frames);
            if (_playing[i].IsFinished) _playing.RemoveAt(i);
        }
        float rise = (Volume - _volume) / frames.Length;
        foreach (ref var frame in frames)
        {
            frame *= Headroom * _volume;
            frame = new(Limit(frame.X), Limit(frame.Y));
            _volume += rise;
        }
        _volume = Volume;
    }

    /// <summary>Many loud sounds at once are pressed together near the top instead of being cut off.</summary>
    static float Limit(float sample)
    {
        const float free = 0.8f;
        float size = Math.Abs(sample);
        return size <= free ? sample : MathF.CopySign(free + (1 - free) * MathF.Tanh((size - free) / (1 - free)), sample);
    }
}
