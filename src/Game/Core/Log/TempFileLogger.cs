using System.Net;

namespace Kelvarin.Game;

/// <summary>
/// A debugging aid: after <c>using var _ = TempFileLogger.Begin(true);</c>, everything that this thread logs goes to a separate page, which
/// opens in the browser at the end.
/// </summary>
public sealed class TempFileLogger : IDisposable
{
    readonly string _tempFile = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName() + ".html");
    readonly int _thread = Environment.CurrentManagedThreadId;
    readonly StreamWriter _output;
    readonly bool _withTrace;
    readonly Func<string, bool> _open;
    bool _hasWrite;

    TempFileLogger(bool withTrace, Func<string, bool> open)
    {
        (_output, _withTrace, _open) = (new(_tempFile) { AutoFlush = true }, withTrace, open);
        Log.MessageLogged += Write;
    }

    /// <param name="withTrace">Whether to write the stack traces, too.</param>
    /// <param name="open">What opens the page; the browser if null.</param>
    public static TempFileLogger Begin(bool withTrace, Func<string, bool>? open = null) => new(withTrace, open ?? WebPage.OpenFile);

    void Write(LogEntry entry)
    {
        if (Environment.CurrentManagedThreadId != _thread) return;
        _hasWrite = true;
        _output.Write($"<p>{DateTime.Now:HH:mm:ss}: <b><font color=\"{GameLogger.LogType2ColorName(entry.Type)}\">");
        _output.WriteLine($"<pre>{WebUtility.HtmlEncode(entry.Message)}</pre></font></b></p>");
        if (_withTrace) _output.WriteLine($"<p><pre>{WebUtility.HtmlEncode(entry.StackTrace)}</pre></p>");
    }

    public void Dispose()
    {
        Log.MessageLogged -= Write;
        _output.Dispose();
        if (_hasWrite) _open(_tempFile);
        else File.Delete(_tempFile);
    }
}
