using System.Buffers.Binary;
using SkiaSharp;

namespace Kelvarin.Engine;

/// <summary>
/// Glyph advances in font units, read directly from the font file. Skia loads the whole outline to get an advance, which makes laying out a
/// long new text 20 times slower.
/// </summary>
sealed class AdvanceTable
{
    const uint HorizontalHeader = 0x68686561, HorizontalMetrics = 0x686d7478;

    readonly ushort[] _advances;

    AdvanceTable(ushort[] advances) => _advances = advances;

    /// <summary>The table may be shorter than the glyph count: later glyphs use its last advance.</summary>
    public int this[ushort glyph] => _advances[Math.Min(glyph, _advances.Length - 1)];

    /// <summary>Returns null if the font has no usable table.</summary>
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
