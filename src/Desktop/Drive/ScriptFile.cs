using System.Text.RegularExpressions;

namespace Kelvarin.Desktop.Drive;

/// <summary>One line of a script, without its comment.</summary>
sealed record Step(int Line, string Source)
{
    /// <summary>The steps between a <c>repeat</c> and its <c>end</c>; null for other steps, and when the end is missing.</summary>
    public IReadOnlyList<Step>? Body { get; init; }
}

/// <summary>A word of a step, without its quotes.</summary>
/// <param name="Start">Its position in the step's source.</param>
readonly record struct Word(string Text, int Start, bool IsQuoted);

/// <summary>Parses the text of scripts.</summary>
static partial class ScriptFile
{
    public static List<Step> Read(string file) => Parse(File.ReadLines(file));

    public static List<Step> Parse(IEnumerable<string> lines)
    {
        var steps = lines.Select((line, index) => new Step(index + 1, WithoutComment(line).Trim()));
        return ReadBlock(new(steps.Where(step => step.Source != "")), isNested: false)!;
    }

    /// <summary>Splits at spaces, except within quotes.</summary>
    public static Word[] Split(string source) =>
        [.. Words().Matches(source).Select(word => new Word(word.Value.Trim('"'), word.Index, word.Value[0] == '"'))];

    static List<Step>? ReadBlock(Queue<Step> remaining, bool isNested)
    {
        var block = new List<Step>();
        while (remaining.TryDequeue(out var step))
        {
            if (isNested && step.Source == "end") return block;
            bool opensBlock = step.Source.StartsWith("repeat ", StringComparison.Ordinal);
            block.Add(opensBlock ? step with { Body = ReadBlock(remaining, isNested: true) } : step);
        }
        return isNested ? null : block;
    }

    /// <summary>A comment begins with # at the start of a line or after a space, but not within quotes.</summary>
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

    [GeneratedRegex("\"[^\"]*\"?|[^ \t]+")]
    private static partial Regex Words();
}
