using System.Numerics;
using System.Runtime.InteropServices;

namespace Kelvarin.Data;

/// <summary>CRC-32C, which finds damage by accident. A run of zeros has another sum than 0.</summary>
static class Checksum
{
    public static uint Of(ReadOnlySpan<byte> content)
    {
        uint sum = uint.MaxValue;
        var words = MemoryMarshal.Cast<byte, ulong>(content);
        foreach (ulong word in words) sum = BitOperations.Crc32C(sum, word);
        foreach (byte rest in content[(words.Length * sizeof(ulong))..]) sum = BitOperations.Crc32C(sum, rest);
        return sum;
    }
}
