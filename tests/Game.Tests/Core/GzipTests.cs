namespace Kelvarin.Game.Tests;

public sealed class GzipTests
{
    [Fact]
    public void A_truncated_stream_is_refused_wherever_it_is_cut()
    {
        byte[] content = [.. Enumerable.Range(0, 600).Select(i => (byte)(i * i))];
        byte[] compressed = Gzip.Zip(content);
        Assert.Equal(content, Gzip.UnZip(compressed));
        for (int length = 1; length < compressed.Length; length++)
            Assert.Throws<InvalidDataException>(() => Gzip.UnZip(compressed[..length]));
    }
}
