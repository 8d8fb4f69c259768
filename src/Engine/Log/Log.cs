namespace Kelvarin.Engine;

public enum LogType
{
    Error,
    Assert,
    Warning,
    Log,
    Exception,
}

/// <summary>One message. Problems carry the stack at the place where they were noticed.</summary>
public readonly record struct LogEntry(LogType Type, string Message, string StackTrace);

/// <summary>Where everything that happens is told, from any thread. Secrets and players' texts are never part of a message.</summary>
public static class Log
{
    /// <summary>Gets every message, on the thread that tells it. A listener that throws is left out of that message only.</summary>
    public static event Action<LogEntry>? MessageLogged;

    public static void Info(string message) => Write(new(LogType.Log, message, ""));
    public static void Warning(string message) => Write(new(LogType.Warning, message, Environment.StackTrace));
    public static void Error(string message) => Write(new(LogType.Error, message, Environment.StackTrace));

    public static void Exception(Exception exception, string? where = null)
    {
        string message = $"{exception.GetType().Name}: {exception.Message}";
        Write(new(LogType.Exception, where is null ? message : $"{where}: {message}", exception.ToString()));
    }

    [ThreadStatic] static bool _telling;

    static void Write(LogEntry entry)
    {
        if (MessageLogged is not { } listeners || _telling) return;
        _telling = true;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
        {
            try
            {
                listener(entry);
            }
            catch (Exception e)
            {
                // The log itself failed: the console is all that is left.
                Console.Error.WriteLine($"{entry.Message}\n(a log listener failed: {e.Message})");
            }
        }
        _telling = false;
    }
}
