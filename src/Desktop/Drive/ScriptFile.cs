namespace Kelvarin.Desktop.Drive;

/// <summary>One line of a script: its words, of which a text is always the last.</summary>
sealed record Step(int Line, string Source, string[] Words);

/// <summary>Says why a step can't be done. The message ends a line that names the step.</summary>
sealed class StepException(string message) : Exception(message);

static class ScriptFile
{
    /// <summary>What follows these is one text with its blanks, and needs no quotes.</summary>
    static readonly string[] BeforeText = ["type ", "expect text ", "expect no text ", "server "];

    public static List<Step> Read(string file)
    {
        var steps = new List<Step>();
        int line = 0;
        foreach (string source in File.ReadLines(file))
        {
            line++;
            string text = WithoutComment(source).Trim();
            if (text != "") steps.Add(new(line, text, Split(text)));
        }
        return steps;
    }

    /// <summary>A comment begins with # at the start of a line or after a blank, but not within quotes.</summary>
    static string WithoutComment(string line)
    {
        bool isQuoted = false;
        for (int i = 0; i < line.Length; i++)
        {
            if (line[i] == '"') isQuoted = !isQuoted;
            if (line[i] == '#' && !isQuoted && (i == 0 || char.IsWhiteSpace(line[i - 1]))) return line[..i];
        }
        return line;
    }

    static string[] Split(string text)
    {
        foreach (string start in BeforeText)
        {
            if (!text.StartsWith(start)) continue;
            string rest = text[start.Length..].Trim();
            return [.. start.Split(' ', StringSplitOptions.RemoveEmptyEntries), rest is ['"', .. var inner, '"'] ? inner : rest];
        }
        var words = new List<string>();
        for (int at = 0; at < text.Length;)
        {
            if (text[at] == ' ')
            {
                at++;
                continue;
            }
            bool isQuoted = text[at] == '"';
            int end = text.IndexOf(isQuoted ? '"' : ' ', at + 1);
            if (end < 0) end = text.Length;
            words.Add(text[(isQuoted ? at + 1 : at)..end]);
            at = end + 1;
        }
        return [.. words];
    }
}
