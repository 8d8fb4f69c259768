using System.Runtime.InteropServices;

namespace Kelvarin.Game;

/// <summary>Puts the pieces of the other side's voice message together.</summary>
public sealed class VoiceReceiver
{
    readonly List<byte> _bytes = [];

    public void Clear() => _bytes.Clear();

    /// <summary>Returns the samples once the last piece has come, or null before that. What exceeds the longest message is cut.</summary>
    public float[]? Add(ReadOnlySpan<byte> piece)
    {
        if (!piece.IsEmpty)
        {
            _bytes.AddRange(piece[..Math.Min(piece.Length, VoiceMessage.MaxBytes - _bytes.Count)]);
            return null;
        }
        var bytes = CollectionsMarshal.AsSpan(_bytes);
        float[] samples = VoiceRecorder.ToFloatArray(MemoryMarshal.Cast<byte, short>(bytes));
        _bytes.Clear();
        return samples;
    }
}
