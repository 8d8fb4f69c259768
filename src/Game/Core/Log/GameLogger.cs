using System.Net;
using System.Text;

namespace Kelvarin.Game;

/// <summary>
/// Writes the log as one HTML file per day. Messages from all threads are batched and written in the background. A run that passes midnight
/// stays in the file of the day it started.
/// </summary>
public sealed partial class GameLogger
{
    const int LogCacheLimit = 5;

    readonly Lock _lock = new();
    readonly TimeProvider _time;
    readonly TextWriter? _file;
    List<(DateTimeOffset Time, LogEntry Entry)> _logs = [], _writing = [];
    Task _flushTask = Task.CompletedTask;
    bool _hasFailed;

    public GameLogger(string dataFolder, TimeProvider? time = null)
    {
        _time = time ?? TimeProvider.System;
        try
        {
            _file = GetLogFile(dataFolder, _time.GetLocalNow());
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Kelvarin.Data.Log.Warning($"There will be no log file: {e.Message}");
        }
        Kelvarin.Data.Log.MessageLogged += HandleLog;
    }

    /// <summary>When false, nothing is written, not even exceptions.</summary>
    public bool logEnabled { get; set; } = true;

    /// <summary>The lowest severity that is written; exceptions always are.</summary>
    public LogType filterLogType { get; set; } = LogType.Log;

    public void HandleLog(LogEntry entry)
    {
        if (_file is null || !IsLogTypeAllowed(entry.Type)) return;
        lock (_lock) _logs.Add((_time.GetLocalNow(), entry));
        Flush();
    }

    public bool IsLogTypeAllowed(LogType logType) => logEnabled && (logType == LogType.Exception || filterLogType switch
    {
        LogType.Error => logType == LogType.Error,
        LogType.Assert => logType is LogType.Error or LogType.Assert,
        LogType.Warning => logType != LogType.Log,
        LogType.Log => true,
        _ => false,
    });

    /// <summary>Writes the pending messages if there are more than five, or if forced. Writes happen one at a time, in order.</summary>
    public void Flush(bool force = false)
    {
        lock (_lock)
        {
            if (_logs.Count == 0 || _logs.Count <= LogCacheLimit && !force) return;
            _flushTask = _flushTask.ContinueWith(static (_, logger) => ((GameLogger)logger!).Write(), this, TaskScheduler.Default);
        }
    }

    /// <summary>Flushes and closes the file; later messages are lost.</summary>
    public void Close()
    {
        Kelvarin.Data.Log.MessageLogged -= HandleLog;
        Flush(force: true);
        _flushTask.Wait();
        Guarded(() => _file?.Dispose());
    }

    void Write()
    {
        lock (_lock) (_logs, _writing) = (_writing, _logs);
        Guarded(() =>
        {
            foreach (var (time, entry) in _writing)
            {
                _file!.Write($"<p>{time:HH-mm-ss}:<b><font color=\"{LogType2ColorName(entry.Type)}\">");
                WebUtility.HtmlEncode(entry.Message, _file);
                _file.Write("</font></b><pre>");
                WebUtility.HtmlEncode(entry.StackTrace, _file);
                _file.WriteLine("</pre></p>");
            }
            _file!.Flush();
        });
        _writing.Clear();
    }

    /// <summary>Ignores write errors such as a full disk; logging them would recurse.</summary>
    void Guarded(Action write)
    {
        try
        {
            write();
        }
        catch (IOException e)
        {
            if (!_hasFailed) Console.Error.WriteLine($"The log can't be written: {e.Message}");
            _hasFailed = true;
        }
    }

    /// <summary>The path of yesterday's file, which needn't exist; empty while there is no log folder.</summary>
    public static string GetPreviousDayLoggerName(string persistentDataPath) =>
        Directory.Exists(FolderIn(persistentDataPath)) ? FileOf(persistentDataPath, DateTimeOffset.Now.AddDays(-1)) : "";

    static string FolderIn(string dataFolder) => Path.Combine(dataFolder, "log");
    static string FileOf(string dataFolder, DateTimeOffset day) =>
        Path.Combine(FolderIn(dataFolder), $"{day.Year}-{day.Month}-{day.Day}.html");

    static StreamWriter GetLogFile(string dataFolder, DateTimeOffset now)
    {
        Directory.CreateDirectory(FolderIn(dataFolder));
        // Another game may write the same day's log.
        var file = new FileStream(FileOf(dataFolder, now), FileMode.Append, FileAccess.Write, FileShare.ReadWrite);
        return new StreamWriter(file, new UTF8Encoding(false)) { NewLine = "\n" };
    }

    public static string LogType2ColorName(LogType type) => type switch
    {
        LogType.Error => "Crimson",
        LogType.Assert => "MediumVioletRed",
        LogType.Warning => "Orange",
        LogType.Log => "Black",
        LogType.Exception => "RED",
        _ => "White",
    };
}
