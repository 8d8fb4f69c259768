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

    public static byte[] UnZip(byte[] content)
    {
        var output = new MemoryStream();
        UnZip(new MemoryStream(content), output);
        return output.ToArray();
    }

    public static void Zip(Stream input, Stream output)
    {
        using var writer = new GZipStream(output, CompressionLevel.Optimal, leaveOpen: true);
        input.CopyTo(writer);
    }

    public static void UnZip(Stream input, Stream output)
    {
        using var reader = new GZipStream(input, CompressionMode.Decompress, leaveOpen: true);
        reader.CopyTo(output);
    }
}
