using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>A sound that any number of sources can play at once.</summary>
/// <param name="frequency">Frames in a second; a frame is one sample of each channel.</param>
/// <param name="open">Makes a reader at the start of the sound.</param>
public sealed class SoundClip(string name, int channels, int frequency, long frames, Func<SampleReader> open) : IStoredReference
{
    /// <summary>Longer ones are decoded while they play.</summary>
    const float LongestWhole = 1;

    SampleReader? _spare;

    public string Name { get; set; } = name;
    public int Channels { get; } = channels;
    public int Frequency { get; } = frequency;
    public long Frames { get; } = frames;

    /// <summary>In seconds at normal pitch.</summary>
    public float Length => (float)Frames / Frequency;

    /// <summary>The samples are used as they are, not copied; those of several channels take turns.</summary>
    public static SoundClip FromSamples(string name, float[] samples, int frequency, int channels = 1)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(frequency, 1);
        if (samples.Length % channels != 0)
            throw new ArgumentException($"The samples of \"{name}\" don't come out even for {channels} channels");
        return new(name, channels, frequency, samples.Length / channels, () => new MemoryReader(samples, channels));
    }

    /// <summary>Decodes a short sound at once; a long one keeps the data and is decoded by everyone who plays it.</summary>
    /// <exception cref="InvalidDataException">This is no Ogg Vorbis sound.</exception>
    public static SoundClip FromOgg(string name, byte[] ogg)
    {
        var first = new VorbisStream(name, ogg);
        if (first.Frames > first.Frequency * LongestWhole)
            return new(name, first.Channels, first.Frequency, first.Frames, () => new VorbisStream(name, ogg)) { _spare = first };

        var samples = new float[first.Frames * first.Channels];
        for (int at = 0, read = 1; read > 0 && at < samples.Length; at += read) read = first.Read(samples.AsSpan(at));
        return FromSamples(name, samples, first.Frequency, first.Channels);
    }

    /// <summary>Opening a decoder takes milliseconds, so the last one is kept for the next listener.</summary>
    internal SampleReader Open() => Interlocked.Exchange(ref _spare, null) ?? open();

    internal void Close(SampleReader reader)
    {
        reader.Seek(0);
        _spare = reader;
    }
}
