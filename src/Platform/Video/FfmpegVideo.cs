using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using System.Runtime.InteropServices;
using Kelvarin.Engine;

namespace Kelvarin.Platform;

/// <summary>A video decoded by the program "ffmpeg", which sends its pictures and its sound through two pipes.</summary>
public sealed class FfmpegVideo : VideoFile
{
    readonly Process _pictures;
    readonly FfmpegSound? _sound;

    FfmpegVideo(Process pictures, FfmpegSound? sound) => (_pictures, _sound) = (pictures, sound);

    public override SoundClip? Sound => _sound?.Clip;

    /// <summary>Null when there is no such file, or no ffmpeg on this machine.</summary>
    public static FfmpegVideo? Open(VideoRequest request)
    {
        if (!File.Exists(request.File)) return null;
        string size = $"{request.Width}:{request.Height}";
        string fit = request.AspectRatio switch
        {
            VideoAspectRatio.FitInside => $"scale={size}:force_original_aspect_ratio=decrease,pad={size}:-1:-1",
            VideoAspectRatio.FitOutside => $"scale={size}:force_original_aspect_ratio=increase,crop={size}",
            _ => $"scale={size}",
        };
        var pictures = Start(request, "-an", "-vf", $"fps={FrameRate},{fit}", "-pix_fmt", "rgba", "-f", "rawvideo");
        if (pictures is null) return null;
        return new(pictures, FfmpegSound.Open(Start(request, "-vn", "-ac", "2", "-ar", SoundMixer.Frequency.ToString(), "-f", "f32le")));
    }

    static Process? Start(VideoRequest request, params ReadOnlySpan<string> wanted)
    {
        string from = Math.Max(request.Start, 0).ToString(CultureInfo.InvariantCulture);
        // The prefix keeps the file name from being parsed as an option.
        var start = new ProcessStartInfo("ffmpeg", ["-nostdin", "-v", "error", "-ss", from, "-i", $"file:{request.File}", .. wanted, "-"])
        {
            RedirectStandardOutput = true,
            RedirectStandardError = true,
            CreateNoWindow = true,
        };
        try
        {
            var process = Process.Start(start);
            // The output is discarded, but a full pipe would block ffmpeg.
            process?.BeginErrorReadLine();
            return process;
        }
        catch (Win32Exception)
        {
            return null;
        }
    }

    public override bool ReadFrame(byte[] picture) =>
        _pictures.StandardOutput.BaseStream.ReadAtLeast(picture, picture.Length, throwOnEndOfStream: false) == picture.Length;

    public override void Dispose()
    {
        End(_pictures);
        _sound?.Dispose();
    }

    internal static void End(Process process)
    {
        lock (process)
        {
            try
            {
                if (!process.HasExited) process.Kill();
            }
            catch (InvalidOperationException)
            {
                // Disposed by the thread that has read it to its end.
            }
        }
    }
}

/// <summary>Streams the sound track. Played samples are discarded; an underrun yields silence.</summary>
sealed class FfmpegSound : SampleReader, IDisposable
{
    /// <summary>Seconds that are decoded ahead.</summary>
    const int Ahead = 2;

    readonly Process _process;
    readonly float[] _ring = new float[SoundMixer.Frequency * 2 * Ahead];
    readonly Lock _access = new();
    long _written, _read;
    bool _isOver;

    FfmpegSound(Process process)
    {
        _process = process;
        // The length is unknown until the stream ends.
        Clip = new("film", 2, SoundMixer.Frequency, long.MaxValue / 4, () => this);
        new Thread(Receive) { IsBackground = true, Name = "Video sound" }.Start();
    }

    public SoundClip Clip { get; }

    public static FfmpegSound? Open(Process? process) => process is null ? null : new(process);

    void Receive()
    {
        try
        {
            byte[] bytes = new byte[1 << 14];
            var stream = _process.StandardOutput.BaseStream;
            while (stream.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false) is > 0 and var count)
                Keep(MemoryMarshal.Cast<byte, float>(bytes.AsSpan(0, count)));
        }
        catch (Exception e) when (e is IOException or ObjectDisposedException or InvalidOperationException)
        {
            // The video was stopped.
        }
        lock (_access) _isOver = true;
    }

    void Keep(ReadOnlySpan<float> samples)
    {
        while (samples.Length > 0)
        {
            int taken;
            lock (_access)
            {
                if (_isOver) return;
                taken = (int)Math.Min(samples.Length, _ring.Length - (_written - _read));
                for (int i = 0; i < taken; i++) _ring[(_written + i) % _ring.Length] = samples[i];
                _written += taken;
            }
            samples = samples[taken..];
            if (samples.Length > 0) Thread.Sleep(20);
        }
    }

    public override int Read(Span<float> samples)
    {
        lock (_access)
        {
            int count = (int)Math.Min(samples.Length, _written - _read);
            for (int i = 0; i < count; i++) samples[i] = _ring[(_read + i) % _ring.Length];
            _read += count;
            if (count > 0 || _isOver) return count;
        }
        samples.Clear();
        return samples.Length;
    }

    /// <summary>The stream can't seek.</summary>
    public override void Seek(long frame) { }

    public void Dispose()
    {
        lock (_access) _isOver = true;
        FfmpegVideo.End(_process);
    }
}
