using System.Buffers.Binary;
using SkiaSharp;

namespace Kelvarin.Engine;

/// <summary>
/// How far the pen moves over each glyph, in the font's own units, straight from the font file. Asked for it, Skia reads the glyph's whole
/// shape, which makes a long new text take 20 times as long.
/// </summary>
sealed class AdvanceTable
{
    const uint HorizontalHeader = 0x68686561, HorizontalMetrics = 0x686d7478;

    readonly ushort[] _advances;

    AdvanceTable(ushort[] advances) => _advances = advances;

    /// <summary>The table may end early: all further glyphs are as wide as its last one.</summary>
    public int this[ushort glyph] => _advances[Math.Min(glyph, _advances.Length - 1)];

    /// <summary>None when the font keeps its measures in another way.</summary>
    public static AdvanceTable? Read(SKTypeface typeface)
    {
        // The faces of a variable font differ from its table.
        if (typeface.VariationDesignParameterCount > 0) return null;
        if (!typeface.TryGetTableData(HorizontalHeader, out byte[] header) || header.Length < 36) return null;
        int count = BinaryPrimitives.ReadUInt16BigEndian(header.AsSpan(34));
        if (count == 0 || !typeface.TryGetTableData(HorizontalMetrics, out byte[] metrics) || metrics.Length < count * 4) return null;

        var advances = new ushort[count];
        for (int i = 0; i < count; i++) advances[i] = BinaryPrimitives.ReadUInt16BigEndian(metrics.AsSpan(i * 4));
        return new AdvanceTable(advances);
    }
}
