using System.Text.Json;

namespace Kelvarin.Server;

/// <summary>
/// Carries the log of a process to the one that has started it: a JSON line for each entry, on the standard error stream.
/// </summary>
public static class LogPipe
{
    public static void Write(LogEntry entry) => Console.Error.WriteLine(JsonSerializer.Serialize(entry));

    /// <summary>Lets the reader know that it has everything that was logged before.</summary>
    public static void Mark() => Console.Error.WriteLine();

    /// <summary>Reads until the stream ends. Any other line, such as the runtime's report of a crash, is text; a mark is empty.</summary>
    public static void Read(TextReader stream, Action<LogEntry> onEntry, Action<string> onText)
    {
        while (stream.ReadLine() is { } line)
        {
            if (Parse(line) is { } entry) onEntry(entry);
            else onText(line);
        }
    }

    static LogEntry? Parse(string line)
    {
        try
        {
            return line.StartsWith('{') ? JsonSerializer.Deserialize<LogEntry>(line) : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
