/*
 * Sorts the arguments in one pass into plain words and entries that start with two dashes, which
 * are then looked up by name, dashes included.
 */
namespace Kelvarin.Content;

/// <summary>Words, switches and options with a value, in any order.</summary>
sealed class CommandLine
{
    readonly Dictionary<string, string> _options = [];

    public List<string> Words { get; } = [];

    /// <summary>The names of all given switches and options.</summary>
    public IEnumerable<string> Options => _options.Keys;

    public static CommandLine Parse(string[] arguments, params ReadOnlySpan<string> withValue)
    {
        var line = new CommandLine();
        for (int i = 0; i < arguments.Length; i++)
        {
            // If "--out" takes a value, "--out x y" stores x and leaves y as a word. At the very
            // end it has nothing to take and is stored like a switch.
            if (!arguments[i].StartsWith("--", StringComparison.Ordinal)) line.Words.Add(arguments[i]);
            else if (withValue.Contains(arguments[i]) && i + 1 < arguments.Length) line._options[arguments[i]] = arguments[++i];
            else line._options[arguments[i]] = "";
        }
        return line;
    }

    public string? this[string option] => _options.GetValueOrDefault(option);

    public bool Has(string option) => _options.ContainsKey(option);
}
