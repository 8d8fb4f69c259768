namespace Kelvarin.Game;

/// <summary>Runs actions at the start of the next frame, and tracks the frame's time budget for long work on the main thread.</summary>
public static class FrameDispatcher
{
    static readonly TimeSpan Budget = TimeSpan.FromMilliseconds(30);
    static readonly Lock _lock = new();
    static readonly WorldLocal<Queue<Action>> _current = new(() => new()), _next = new(() => new());
    static readonly WorldLocal<long> _frameStart = new(() => Time.GetTimestamp());

    /// <summary>Real time, even if the world uses another time provider. Tests replace it, to be independent of the machine.</summary>
    internal static TimeProvider Time { get => _time.Value; set => _time.Value = value; }
    static readonly WorldLocal<TimeProvider> _time = new(() => TimeProvider.System);

    /// <summary>True once 30 ms of this frame have passed; work that can wait should continue in the next frame.</summary>
    public static bool IsNewFrame => Time.GetElapsedTime(_frameStart.Value) >= Budget;

    /// <summary>Queues an action for the next frame. Thread-safe.</summary>
    public static void Post(Action action)
    {
        lock (_lock) _next.Value.Enqueue(action);
    }

    /// <summary>Runs the queued actions, first thing in a frame. An exception aborts only its own action.</summary>
    public static void Update()
    {
        _frameStart.Value = Time.GetTimestamp();
        lock (_lock) (_current.Value, _next.Value) = (_next.Value, _current.Value);
        while (_current.Value.TryDequeue(out var action))
        {
            try
            {
                action();
            }
            catch (Exception e)
            {
                Log.Exception(e, "An action of the frame dispatcher");
            }
        }
    }

    /// <summary>Discards the queued actions.</summary>
    public static void Close()
    {
        lock (_lock) _next.Value.Clear();
    }
}
