namespace Kelvarin.Game;

/// <summary>
/// Runs actions at the start of the next frame, and tells long work on the main thread when the time it may take of this one is used up.
/// </summary>
public static class FrameDispatcher
{
    static readonly TimeSpan Budget = TimeSpan.FromMilliseconds(30);
    static readonly Lock _lock = new();
    static Queue<Action> _current = new(), _next = new();
    static long _frameStart = TimeProvider.System.GetTimestamp();

    /// <summary>The machine's time, also where the world has its own; tests of the budget put another one here.</summary>
    internal static TimeProvider Time { get; set; } = TimeProvider.System;

    /// <summary>30 ms of this frame have passed: whoever can wait goes on in the next one.</summary>
    public static bool IsNewFrame => Time.GetElapsedTime(_frameStart) >= Budget;

    /// <summary>From any thread.</summary>
    public static void Post(Action action)
    {
        lock (_lock) _next.Enqueue(action);
    }

    /// <summary>First thing in a frame. What an action throws ends that action only.</summary>
    public static void Update()
    {
        _frameStart = Time.GetTimestamp();
        lock (_lock) (_current, _next) = (_next, _current);
        while (_current.TryDequeue(out var action))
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

    /// <summary>What is still posted will not run.</summary>
    public static void Close()
    {
        lock (_lock) _next.Clear();
    }
}
