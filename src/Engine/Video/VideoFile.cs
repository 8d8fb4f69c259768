namespace Kelvarin.Engine;

/// <summary>Opens video files. Without a platform decoder no video can be shown, and each one ends immediately.</summary>
public sealed class Videos : WorldPart
{
    /// <summary>Opens a file for frames of the given pixel size; returns null if it can't be decoded. Called on any thread.</summary>
    public Func<string, int, int, VideoFile?> Open { get; set; } = static (_, _, _) => null;
}

/// <summary>A video that is decoded once, from start to end.</summary>
public abstract class VideoFile : IDisposable
{
    /// <summary>Frames per second.</summary>
    public const int FrameRate = 24;

    /// <summary>
    /// Reads the next frame (four bytes per pixel, top row first); returns false after the last. May block on the decoder.
    /// </summary>
    public abstract bool ReadFrame(byte[] picture);

    /// <summary>The streamed audio track; null for a silent video.</summary>
    public abstract SoundClip? Sound { get; }

    public abstract void Dispose();
}
