using Kelvarin.Data;
using NVorbis;

namespace Kelvarin.Engine;

/// <summary>
/// Decodes Ogg Vorbis a third of a second ahead on the thread pool, so that reading is cheap. If the pool is late, the reader decodes
/// itself. After a decoding error the rest of the sound is silent.
/// </summary>
sealed class VorbisStream : SampleReader, IThreadPoolWorkItem
{
    const int ChunkFrames = 1 << 14;

    readonly string _name;
    readonly VorbisReader _decoder;
    readonly Lock _decoding = new();
    float[] _front, _back;
    int _frontAt, _frontCount, _backCount;
    long _next, _seekTo = -1;
    bool _isBackReady, _mustSeek, _isBroken;

    public VorbisStream(string name, byte[] ogg)
    {
        _name = name;
        try
        {
            _decoder = new VorbisReader(new MemoryStream(ogg, writable: false)) { ClipSamples = false };
            Frames = _decoder.TotalSamples;
        }
        catch (Exception e)
        {
            // The decoder has no exception type of its own: what it throws depends on where the data is corrupt.
            throw new InvalidDataException($"The sound \"{name}\" is not readable Ogg Vorbis ({e.Message})", e);
        }
        if (Frames <= 0) throw new InvalidDataException($"The sound \"{name}\" is empty or cut off");
        int chunk = (int)Math.Min(ChunkFrames, Frames) * Channels;
        (_front, _back) = (new float[chunk], new float[chunk]);
        DecodeAhead();
    }

    public int Channels => _decoder.Channels;
    public int Frequency => _decoder.SampleRate;
    public long Frames { get; }

    public override int Read(Span<float> samples)
    {
        if (_frontAt == _frontCount)
        {
            lock (_decoding)
            {
                FillBack();
                (_front, _back) = (_back, _front);
                (_frontAt, _frontCount) = (0, _backCount);
                _isBackReady = false;
            }
            DecodeAhead();
        }
        int count = Math.Min(samples.Length, _frontCount - _frontAt);
        _front.AsSpan(_frontAt, count).CopyTo(samples);
        _frontAt += count;
        return count;
    }

    /// <summary>Doesn't block: the next decode starts at the new position.</summary>
    public override void Seek(long frame)
    {
        _frontAt = _frontCount = 0;
        Interlocked.Exchange(ref _seekTo, Math.Clamp(frame, 0, Frames));
        DecodeAhead();
    }

    void DecodeAhead() => ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);

    void IThreadPoolWorkItem.Execute()
    {
        lock (_decoding) FillBack();
    }

    /// <summary>An empty chunk marks the end; after it decoding starts over.</summary>
    void FillBack()
    {
        long place = Interlocked.Exchange(ref _seekTo, -1);
        if (place >= 0) (_next, _mustSeek, _isBackReady) = (place, true, false);
        if (_isBackReady) return;
        _isBackReady = true;
        int frames = (int)Math.Min(ChunkFrames, Frames - _next);
        _backCount = frames * Channels;
        if (frames == 0)
        {
            _next = 0;
            _mustSeek = true;
            return;
        }
        var chunk = _back.AsSpan(0, _backCount);
        chunk[Decode(chunk)..].Clear();
        _next += frames;
    }

    int Decode(Span<float> chunk)
    {
        int done = 0;
        if (_isBroken) return done;
        try
        {
            if (_mustSeek) _decoder.SeekTo(_next);
            _mustSeek = false;
            while (done < chunk.Length && _decoder.ReadSamples(chunk[done..]) is > 0 and var read) done += read;
        }
        catch (Exception e)
        {
            _isBroken = true;
            Log.Error($"音频{_name}读取错误,位置:{_next}\n错误:{e}");
        }
        return done;
    }
}
