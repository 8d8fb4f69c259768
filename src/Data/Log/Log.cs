using System.Collections.Immutable;

namespace Kelvarin.Data;

public enum LogType
{
    Error,
    Assert,
    Warning,
    Log,
    Exception,
}

/// <summary>One log message. Warnings and errors carry the stack trace of the place that logged them.</summary>
public readonly record struct LogEntry(LogType Type, string Message, string StackTrace);

/// <summary>The global log; thread-safe. Never log secrets or text written by players.</summary>
public static class Log
{
    static ImmutableArray<(Action<LogEntry> Call, object? Game)> _listeners = [];

    /// <summary>
    /// Returns the game for which the calling thread works, because several may run in this process, or null if it works for none. Set by
    /// the engine.
    /// </summary>
    public static Func<object?> CurrentGame { get; set; } = static () => null;

    /// <summary>
    /// Raised on the thread that logs. Whoever subscribes in a game hears that game, and what belongs to none, such as the decoding of
    /// sounds; everybody else hears all. A listener that throws stays subscribed.
    /// </summary>
    public static event Action<LogEntry> MessageLogged
    {
        add => ImmutableInterlocked.Update(ref _listeners, static (all, added) => all.Add(added), (value, CurrentGame()));
        remove => ImmutableInterlocked.Update(
            ref _listeners, static (all, removed) => all.Remove(all.LastOrDefault(listener => listener.Call == removed)), value);
    }

    public static void Info(string message) => Write(new(LogType.Log, message, ""));
    public static void Warning(string message) => Write(new(LogType.Warning, message, Environment.StackTrace));
    public static void Error(string message) => Write(new(LogType.Error, message, Environment.StackTrace));

    public static void Exception(Exception exception, string? where = null)
    {
        string message = $"{exception.GetType().Name}: {exception.Message}";
        Write(new(LogType.Exception, where is null ? message : $"{where}: {message}", exception.ToString()));
    }

    [ThreadStatic] static bool _isWriting;

    /// <summary>Logs an entry that comes from elsewhere, such as another process.</summary>
    public static void Write(LogEntry entry)
    {
        if (_isWriting) return;
        _isWriting = true;
        object? from = CurrentGame();
        foreach (var (call, game) in _listeners)
        {
            if (from is not null && game is not null && from != game) continue;
            try
            {
                call(entry);
            }
            catch (Exception e)
            {
                Print($"{entry.Message}\n(a log listener failed: {e.Message})");
            }
        }
        _isWriting = false;
    }

    static void Print(string text)
    {
        try
        {
            Console.Error.WriteLine(text);
        }
        catch (IOException)
        {
            // The terminal has been closed, which must not stop whoever logs.
        }
    }
}
