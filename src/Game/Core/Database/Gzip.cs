using System.IO.Compression;

namespace Kelvarin.Game;

public static class Gzip
{
    public static byte[] Zip(byte[] content)
    {
        var output = new MemoryStream();
        Zip(new MemoryStream(content), output);
        return output.ToArray();
    }

    /// <exception cref="InvalidDataException">The data is damaged or truncated.</exception>
    public static byte[] UnZip(byte[] content)
    {
        var output = new MemoryStream();
        using var reader = new GZipStream(new MemoryStream(content), CompressionMode.Decompress);
        reader.CopyTo(output);
        if (content.Length > 0 && !GzipTrailer.Matches(content, output.Length)) throw new InvalidDataException("Truncated gzip data");
        return output.ToArray();
    }

    public static void Zip(Stream input, Stream output)
    {
        using var writer = new GZipStream(output, CompressionLevel.Optimal, leaveOpen: true);
        input.CopyTo(writer);
    }

    /// <inheritdoc cref="UnZip(byte[])"/>
    public static void UnZip(Stream input, Stream output)
    {
        var compressed = new MemoryStream();
        input.CopyTo(compressed);
        output.Write(UnZip(compressed.ToArray()));
    }
}
