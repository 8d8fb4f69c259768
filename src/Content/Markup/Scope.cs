using System.Text;
using Kelvarin.Data;

namespace Kelvarin.Content;

/// <summary>The values of {names} at one place in a source, and the contents that the caller passed to the part.</summary>
sealed record Scope(IReadOnlyDictionary<string, string> Values, IReadOnlyList<Element> Inside, Scope? Caller)
{
    public static Scope Empty { get; } = new(new Dictionary<string, string>(), [], null);

    public Scope With(string name, string value) => this with { Values = new Dictionary<string, string>(Values) { [name] = value } };

    /// <summary>Where the caller wrote a value; those that are missing are the part's own.</summary>
    public IReadOnlyDictionary<string, SourceLocation> Origins { get; init; } = new Dictionary<string, SourceLocation>();

    /// <summary>A text that contains a caller's value gets the caller's location.</summary>
    public SourceValue Fill(SourceValue given)
    {
        string text = given.Text;
        for (int at = text.IndexOf('{'); at >= 0 && text.IndexOf('}', at) is > 0 and var end; at = text.IndexOf('{', end))
            if (Origins.TryGetValue(text[(at + 1)..end], out var place)) return new(Fill(text, given.Location), place);
        return given with { Text = Fill(text, given.Location) };
    }

    /// <summary>Puts values in place of {name} and {sums with names}. {0} and other numbers stay: code fills them.</summary>
    public string Fill(string text, SourceLocation place)
    {
        if (!text.Contains('{')) return text;
        var filled = new StringBuilder();
        for (int at = 0; at < text.Length;)
        {
            int open = text.IndexOf('{', at), close = open < 0 ? -1 : text.IndexOf('}', open);
            if (close < 0)
            {
                filled.Append(text, at, text.Length - at);
                break;
            }
            filled.Append(text, at, open - at);
            string inner = text[(open + 1)..close];
            filled.Append(IsForCode(inner) ? $"{{{inner}}}" : ValueOf(inner, place));
            at = close + 1;
        }
        return filled.ToString();
    }

    /// <summary>{0}, {1:00} and so on.</summary>
    static bool IsForCode(string inner) => inner.AsSpan().TrimStart("0123456789") is [] or [':' or ',', ..];

    string ValueOf(string inner, SourceLocation place)
    {
        if (Values.TryGetValue(inner.Trim(), out string? value)) return value;
        if (inner.Split('=') is [var one, var other])
            return Values.GetValueOrDefault(one.Trim(), one.Trim()) == Values.GetValueOrDefault(other.Trim(), other.Trim()) ? "yes" : "no";
        if (inner.AsSpan().IndexOfAny("+-*/") >= 0) return new Arithmetic(inner, Values, place).Evaluate();
        throw new ContentException(place, $"there is no parameter {{{inner}}}.{Spelling.Suggest(inner, Values.Keys)}");
    }

    public Element Fill(Element element) => element with
    {
        Attributes = element.Attributes.ToDictionary(a => a.Key, a => Fill(a.Value)),
        Children = [.. element.Children.Where(child => IsConditionMet(child)).Select(Fill)],
        Text = Fill(element.Text, element.Location),
    };

    /// <summary>Evaluates the element's "if": any text that doesn't mean no, or a comparison with = or !=.</summary>
    public bool IsConditionMet(Element element)
    {
        if (!element.Attributes.TryGetValue("if", out var condition)) return true;
        string text = Fill(condition).Text.Trim();
        if (text.Split("!=") is [var a, var b]) return a.Trim() != b.Trim();
        if (text.Split('=') is [var c, var d]) return d.Split('|').Any(one => one.Trim() == c.Trim());
        return text is not ("" or "0" or "false" or "no" or "none");
    }
}
