namespace Kelvarin.Engine;

/// <summary>Gives a clip's sound piece by piece to one listener. Each running sound has its own.</summary>
public abstract class SampleReader
{
    /// <summary>
    /// Fills the span as far as it can with samples from -1 to 1, the channels in turn, and returns how many it wrote.
    /// 0 means that the end was reached; the next call begins again at the start.
    /// </summary>
    public abstract int Read(Span<float> samples);

    public abstract void Seek(long frame);
}

sealed class MemoryReader(float[] samples, int channels) : SampleReader
{
    int _at;

    public override int Read(Span<float> into)
    {
        int count = Math.Min(into.Length, samples.Length - _at);
        samples.AsSpan(_at, count).CopyTo(into);
        _at = count == 0 ? 0 : _at + count;
        return count;
    }

    public override void Seek(long frame) => _at = (int)Math.Min(frame * channels, samples.Length);
}
