/*
 * Lets tests state wire bytes as spaced hex: Of packs through a callback and returns just the
 * bytes written, and Read turns hex back into a stream for a callback to consume.
 */
namespace Kelvarin.Tests;

/// <summary>
/// By ref, so that Of sees what the callback has written.
/// </summary>
delegate void Put(ref PackStream stream);

delegate T Take<T>(ref UnPackStream stream);

/// <summary>Bytes as tests read best: "AC 02".</summary>
static class Wire
{
    public static string Of(Put put)
    {
        var stream = new PackStream(new byte[MessageConst.StreamBufferSize]);
        put(ref stream);
        return Hex(stream.Written);
    }

    public static string Of(IPackable message) => Of((ref stream) => message.Pack(ref stream, true));

    public static T Read<T>(string hex, Take<T> take)
    {
        var stream = new UnPackStream(Bytes(hex));
        return take(ref stream);
    }

    public static byte[] Bytes(string hex) => Convert.FromHexString(hex.Replace(" ", ""));

    public static string Hex(ReadOnlySpan<byte> bytes) => string.Join(' ', bytes.ToArray().Select(b => b.ToString("X2")));
}
