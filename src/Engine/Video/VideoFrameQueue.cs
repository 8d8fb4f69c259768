using System.Collections.Concurrent;
using Kelvarin.Data;

namespace Kelvarin.Engine;

/// <summary>Decodes a video on its own thread, a few frames ahead of playback.</summary>
sealed class VideoFrameQueue : IDisposable
{
    const int Ahead = 4;

    readonly BlockingCollection<byte[]> _ready = new(Ahead);
    readonly ConcurrentBag<byte[]> _free = [];
    readonly CancellationTokenSource _end = new();
    readonly int _size;
    VideoFile? _file;

    public VideoFrameQueue(Func<VideoRequest, VideoFile?> open, VideoRequest request)
    {
        _size = request.Width * request.Height * 4;
        new Thread(() => Decode(open, request)) { IsBackground = true, Name = "Video" }.Start();
    }

    public bool HasFrame => _ready.Count > 0;

    /// <summary>True once the last frame has been taken.</summary>
    public bool IsFinished => _ready.IsCompleted;

    /// <summary>The audio track; available with the first frame.</summary>
    public SoundClip? Sound => Volatile.Read(ref _file)?.Sound;

    public byte[]? Next() => _ready.TryTake(out var picture) ? picture : null;

    public void Return(byte[] picture) => _free.Add(picture);

    /// <summary>Stops the decoder.</summary>
    public void Dispose()
    {
        _end.Cancel();
        Volatile.Read(ref _file)?.Dispose();
    }

    void Decode(Func<VideoRequest, VideoFile?> open, VideoRequest request)
    {
        try
        {
            using var file = open(request);
            Volatile.Write(ref _file, file);
            while (file is not null && !_end.IsCancellationRequested)
            {
                if (!_free.TryTake(out var picture)) picture = new byte[_size];
                if (!file.ReadFrame(picture)) break;
                _ready.Add(picture, _end.Token);
            }
        }
        catch (OperationCanceledException) { }
        catch (Exception e)
        {
            if (!_end.IsCancellationRequested) Log.Warning($"The video {Path.GetFileName(request.File)} breaks off: {e.Message}");
        }
        _ready.CompleteAdding();
    }
}
