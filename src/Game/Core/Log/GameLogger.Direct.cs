namespace Kelvarin.Game;

// These write only to the file, bypassing the engine's log and the terminal. The context, if any, replaces the stack trace.
partial class GameLogger
{
    public void Log(LogType type, object message, Destroyable? context = null) => HandleLog(new(type, $"{message}", $"{context}"));
    public void Log(LogType type, string tag, object message, Destroyable? context = null) =>
        Log(type, (object)$"{tag}:{message}", context);
    public void Log(object message) => Log(LogType.Log, message);
    public void Log(string tag, object message, Destroyable? context = null) => Log(LogType.Log, tag, message, context);
    public void LogWarning(string tag, object message, Destroyable? context = null) => Log(LogType.Warning, tag, message, context);
    public void LogError(string tag, object message, Destroyable? context = null) => Log(LogType.Error, tag, message, context);
    public void LogFormat(LogType type, string format, params object[] args) => Log(type, string.Format(format, args));
    public void LogFormat(LogType type, Destroyable context, string format, params object[] args) =>
        Log(type, (object)string.Format(format, args), context);
    public void LogException(Exception exception, Destroyable? context = null) => Log(LogType.Exception, exception, context);
}
