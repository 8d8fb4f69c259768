namespace Kelvarin.Engine;

/// <summary>How a film fits a texture of another shape.</summary>
public enum VideoAspectRatio
{
    /// <summary>All of it is seen, between black bars.</summary>
    FitInside,

    /// <summary>It fills the texture, and what stands over is cut off.</summary>
    FitOutside,
    Stretch,
}

/// <param name="Width">Of the pictures, in pixels.</param>
/// <param name="Start">Seconds of the film that are skipped.</param>
public readonly record struct VideoRequest(string File, int Width, int Height, VideoAspectRatio AspectRatio, float Start);

/// <summary>Opens video files. Without a platform decoder no video can be shown, and each one ends immediately.</summary>
public sealed class Videos : WorldPart
{
    /// <summary>Returns null if the file can't be decoded. Called on any thread.</summary>
    public Func<VideoRequest, VideoFile?> Open { get; set; } = static _ => null;

    /// <summary>
    /// Whether a film has played in this frame, so that the screen should stay on. One that loops would keep it on for ever, and doesn't
    /// count.
    /// </summary>
    public bool KeepsScreenOn { get; internal set; }

    protected internal override void OnInput() => KeepsScreenOn = false;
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
