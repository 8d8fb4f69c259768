namespace Kelvarin.Rules;

/// <summary>
/// How a voice message travels between the two sides of a call: as 16-bit little-endian mono samples, in pieces that fit a message, with an
/// empty piece at the end. Nothing but that piece means that the recording was given up.
/// </summary>
public static class VoiceMessage
{
    /// <summary>Samples per second.</summary>
    public const int Frequency = 8000;
    public const int MaxSeconds = 30;
    public const int MaxBytes = MaxSeconds * Frequency * sizeof(short);

    /// <summary>The size of a piece in bytes.</summary>
    public const int PieceSize = 60_000;
}
