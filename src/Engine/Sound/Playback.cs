using System.Buffers;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Engine;

/// <summary>One playing sound in the mixer. Its source may change the settings at any time.</summary>
sealed class Playback
{
    const int Capacity = 512;

    /// <summary>Frames that interpolation needs after the current one; one more is kept before it.</summary>
    const int LookAhead = 2;

    const float MaxPitch = 8;

    readonly AudioSource _source;
    readonly SoundMixer _mixer;
    readonly SampleReader _reader;
    readonly Vector2[] _frames = ArrayPool<Vector2>.Shared.Rent(Capacity);
    readonly float[] _samples;
    readonly float _volume;
    readonly bool _canLoop;
    int _at = 1, _count = 1, _end = int.MaxValue;
    long _position;
    double _between;

    /// <summary>For the left and the right ear.</summary>
    Vector2 _gain;

    /// <summary>What a stopped sound's gain loses in each block.</summary>
    Vector2 _fadeStep;

    public Playback(AudioSource source, SoundMixer mixer, SoundClip clip, float volume, bool canLoop)
    {
        (_source, _mixer, Clip, _volume, _canLoop) = (source, mixer, clip, volume, canLoop);
        Priority = source.Priority;
        _samples = ArrayPool<float>.Shared.Rent(Capacity * clip.Channels);
        _frames[0] = default;
        _reader = clip.Open();
        _gain = TargetGain;
    }

    public SoundClip Clip { get; }
    public int Priority { get; }

    /// <summary>False while more important sounds fill the mix; it then goes on silently.</summary>
    public bool IsHeard { get; set; } = true;

    public bool IsPaused { get; set; }

    /// <summary>Stopping fades out over <see cref="AudioSource.FadeOutTime"/>, or at least a few milliseconds, to avoid a click.</summary>
    public bool IsStopped { get; set; }

    public bool IsFinished { get; private set; }

    /// <summary>False while it is paused, muted or too far away.</summary>
    public bool IsAudible => !IsFinished && TargetGain != Vector2.Zero;

    /// <summary>Playback position in frames of the clip.</summary>
    public long Position => Clip.Frames == 0 ? 0 : _position % Clip.Frames;

    bool IsHeld => IsPaused || _mixer.IsPaused && !_source.IgnoreListenerPause;

    Vector2 TargetGain => IsHeld || IsStopped || !IsHeard || _source.IsMuted
        ? Vector2.Zero
        : _source.Balance * (_source.Volume * _volume * (_source.IgnoreListenerVolume ? 1 : _mixer.Volume));

    public void Seek(long frame)
    {
        // The device's thread may have finished the sound, and given its buffers away, since the caller looked.
        if (IsFinished) return;
        _reader.Seek(frame);
        (_position, _between, _at, _count, _end) = (frame, 0, 1, 1, int.MaxValue);
        _frames[0] = default;
    }

    /// <summary>Adds the next block of the sound to the mix.</summary>
    public void Mix(Span<Vector2> mix)
    {
        bool isHeld = IsHeld;
        var target = TargetGain;
        if (IsStopped && _gain == Vector2.Zero)
        {
            Finish();
            return;
        }
        if (isHeld && _gain == Vector2.Zero) return;
        if (IsStopped && !isHeld)
        {
            if (_fadeStep == Vector2.Zero) _fadeStep = _gain * Math.Min(1, mix.Length / (_source.FadeOutTime * SoundMixer.Frequency));
            target = Vector2.Max(_gain - _fadeStep, Vector2.Zero);
        }

        double step = Math.Clamp(_source.Pitch, 0, MaxPitch) * Clip.Frequency / SoundMixer.Frequency;
        var rise = (target - _gain) / mix.Length;
        foreach (ref var frame in mix)
        {
            while (_at + LookAhead >= _count && _at < _end) Refill();
            if (_at >= _end)
            {
                // A pause's fade-out may reach the end of the clip; then the sound finishes only after it resumes.
                if (!isHeld) Finish();
                break;
            }
            frame += _gain * (_between == 0 ? _frames[_at] : Smooth(_frames.AsSpan(_at - 1, 4), (float)_between));
            _gain += rise;
            _between += step;
            int passed = (int)_between;
            _between -= passed;
            _at += passed;
            _position += passed;
        }
        _gain = target;
    }

    void Finish()
    {
        IsFinished = true;
        Clip.Close(_reader);
        ArrayPool<Vector2>.Shared.Return(_frames);
        ArrayPool<float>.Shared.Return(_samples);
    }

    void Refill()
    {
        int done = Math.Min(_at - 1, _count);
        _frames.AsSpan(done, _count - done).CopyTo(_frames);
        (_at, _count) = (_at - done, _count - done);

        var free = _samples.AsSpan(0, (Capacity - LookAhead - _count) * Clip.Channels);
        int read = _reader.Read(free);
        if (read == 0 && _canLoop && _source.Loop) read = _reader.Read(free);
        if (read == 0)
        {
            _end = _count;
            _frames.AsSpan(_count, LookAhead).Clear();
            _count += LookAhead;
            return;
        }
        var next = _frames.AsSpan(_count);
        if (Clip.Channels == 2) MemoryMarshal.Cast<float, Vector2>(free[..read]).CopyTo(next);
        else
            for (int i = 0; i < read / Clip.Channels; i++)
                next[i] = Clip.Channels == 1 ? new(free[i]) : new(free[i * Clip.Channels], free[i * Clip.Channels + 1]);
        _count += read / Clip.Channels;
    }

    /// <summary>Cubic interpolation between the two middle frames.</summary>
    static Vector2 Smooth(ReadOnlySpan<Vector2> f, float t) =>
        f[1] + 0.5f * t * (f[2] - f[0] + t * (2 * f[0] - 5 * f[1] + 4 * f[2] - f[3] + t * (3 * (f[1] - f[2]) + f[3] - f[0])));
}
