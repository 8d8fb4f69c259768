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
    /// <summary>Raised for every message, on the thread that logs it. A listener that throws stays subscribed.</summary>
    public static event Action<LogEntry>? MessageLogged;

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
        if (MessageLogged is not { } listeners || _isWriting) return;
        _isWriting = true;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(entry);
            }
            catch (Exception e)
            {
                // A log listener failed, so fall back to the console.
                Console.Error.WriteLine($"{entry.Message}\n(a log listener failed: {e.Message})");
            }
        }
        _isWriting = false;
    }
}
