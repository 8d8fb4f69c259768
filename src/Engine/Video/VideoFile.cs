namespace Kelvarin.Engine;

/// <summary>Opens videos. Without a platform behind it there is none that could be shown, and each is over at once.</summary>
public sealed class Videos : WorldPart
{
    /// <summary>Gets the file and the size in pixels that its pictures shall have; null when it can't be shown. From any thread.</summary>
    public Func<string, int, int, VideoFile?> Open { get; set; } = static (_, _, _) => null;
}

/// <summary>A video that is being decoded, from its start to its end once.</summary>
public abstract class VideoFile : IDisposable
{
    /// <summary>Pictures a second.</summary>
    public const int FrameRate = 24;

    /// <summary>
    /// Fills the next picture, four bytes a pixel in rows from the top; false after the last one. It may wait for the decoder.
    /// </summary>
    public abstract bool ReadFrame(byte[] picture);

    /// <summary>The sound track, which comes while it plays; null for a silent video.</summary>
    public abstract SoundClip? Sound { get; }

    public abstract void Dispose();
}
