using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A sound that any number of sources can play at once.</summary>
/// <param name="frequency">Frames per second; a frame is one sample of each channel.</param>
/// <param name="open">Creates a reader positioned at the start.</param>
public sealed class SoundClip(string name, int channels, int frequency, long frames, Func<SampleReader> open) : IStoredReference
{
    /// <summary>Clips longer than this many seconds are streamed.</summary>
    const float StreamingThreshold = 1;

    const int MaxSpares = 4;

    readonly Stack<SampleReader> _spares = [];

    public string Name { get; set; } = name;
    public int Channels { get; } = channels;
    public int Frequency { get; } = frequency;
    public long Frames { get; } = frames;

    /// <summary>In seconds at normal pitch.</summary>
    public float Length => (float)Frames / Frequency;

    /// <summary>Wraps interleaved samples without copying them.</summary>
    public static SoundClip FromSamples(string name, float[] samples, int frequency, int channels = 1)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(frequency, 1);
        if (samples.Length % channels != 0)
            throw new ArgumentException($"The samples of \"{name}\" are not a multiple of {channels} channels");
        return new(name, channels, frequency, samples.Length / channels, () => new MemoryReader(new(samples), channels));
    }

    /// <summary>
    /// A short sound is decoded on the thread pool, or by its first reader if that comes sooner. A long one stays compressed and is
    /// streamed on each playback.
    /// </summary>
    /// <exception cref="InvalidDataException">The data is not Ogg Vorbis.</exception>
    public static SoundClip FromOgg(string name, byte[] ogg)
    {
        var first = new VorbisStream(name, ogg);
        var streamed = new SoundClip(name, first.Channels, first.Frequency, first.Frames, () => new VorbisStream(name, ogg));
        streamed._spares.Push(first);
        return first.Frames > first.Frequency * StreamingThreshold ? streamed : streamed.InMemory();
    }

    /// <summary>A method of its own, or the readers' closure would keep the decoder and the compressed data.</summary>
    SoundClip InMemory()
    {
        var (channels, samples) = (Channels, new Lazy<float[]>(ReadSamples));
        ThreadPool.UnsafeQueueUserWorkItem(static samples => _ = samples.Value, samples, preferLocal: false);
        return new(Name, channels, Frequency, Frames, () => new MemoryReader(samples, channels));
    }

    /// <summary>Decodes the whole sound into a new array, with the channels interleaved.</summary>
    public float[] ReadSamples()
    {
        var reader = Open();
        var samples = new float[Frames * Channels];
        for (int at = 0, read = 1; read > 0 && at < samples.Length; at += read) read = reader.Read(samples.AsSpan(at));
        return samples;
    }

    /// <summary>Opens a reader. Opening a decoder takes milliseconds, so those of finished playbacks are reused.</summary>
    internal SampleReader Open()
    {
        lock (_spares)
            if (_spares.TryPop(out var spare)) return spare;
        return open();
    }

    internal void Close(SampleReader reader)
    {
        reader.Seek(0);
        lock (_spares)
            if (_spares.Count < MaxSpares) _spares.Push(reader);
    }
}
