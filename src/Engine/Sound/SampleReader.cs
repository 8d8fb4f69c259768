namespace Kelvarin.Engine;

/// <summary>Streams a clip's samples. Each playing sound has its own reader.</summary>
public abstract class SampleReader
{
    /// <summary>Reads interleaved samples from -1 to 1 and returns their count. Returns 0 at the end; the next call starts over.</summary>
    public abstract int Read(Span<float> samples);

    public abstract void Seek(long frame);
}

sealed class MemoryReader(Lazy<float[]> source, int channels) : SampleReader
{
    int _at;

    public override int Read(Span<float> into)
    {
        float[] samples = source.Value;
        int count = Math.Min(into.Length, samples.Length - _at);
        samples.AsSpan(_at, count).CopyTo(into);
        _at = count == 0 ? 0 : _at + count;
        return count;
    }

    public override void Seek(long frame) => _at = (int)Math.Min(frame * channels, source.Value.Length);
}
