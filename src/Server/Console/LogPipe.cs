using System.Text;
using System.Text.Json;

namespace Kelvarin.Server;

/// <summary>
/// Carries the log of the services' process to the one that has started it: a JSON line for each entry, on the standard error stream.
/// </summary>
public static class LogPipe
{
    public static void Write(LogEntry entry) => Console.Error.WriteLine(JsonSerializer.Serialize(entry));

    /// <summary>Lets the reader know that it has everything that was logged before.</summary>
    public static void Mark() => Console.Error.WriteLine();

    /// <summary>
    /// Reads until the stream ends. Any other text, such as the runtime's report of a crash, becomes one error.
    /// </summary>
    public static void Read(TextReader stream, Action<LogEntry> onEntry, Action onMark)
    {
        var other = new StringBuilder();
        while (stream.ReadLine() is { } line)
        {
            if (line == "") onMark();
            else if (Parse(line) is { } entry) onEntry(entry);
            else other.AppendLine(line);
        }
        if (other.Length == 0) return;
        string text = other.ToString();
        onEntry(new(LogType.Error, text.Split('\n')[0].TrimEnd(), text));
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
