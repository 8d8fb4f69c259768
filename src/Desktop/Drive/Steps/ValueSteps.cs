/*
 * Finds one visible object by name, reads its text and prints, stores or compares it. The checks
 * and the steady reading go through Test, which reports a missing or ambiguous name before it
 * looks at the text. Remembered texts live in the driver's state, and Expand puts them back into
 * expected texts and sums, so a variable must be remembered before a step uses it.
 */
using System.Collections;
using System.Text.RegularExpressions;

namespace Kelvarin.Desktop.Drive;

/// <summary>Reading, remembering and comparing the text or the number that a named object shows.</summary>
sealed partial class ValueSteps(Driver driver)
{
    [Step("read NAME", "prints the text of an object and its descendants")]
    public IEnumerable Print(string name) => WhenSteady(name, text => Console.WriteLine($"{name}: {text}"));

    /// <summary>
    /// A leading $ is dropped, so $gold and gold name the same variable; remembering it again
    /// overwrites the text.
    /// </summary>
    [Step("remember NAME as VARIABLE", "keeps that text as $VARIABLE, also across a restart")]
    public IEnumerable Remember(string name, string variable) =>
        WhenSteady(name, text => driver.State.Variables[variable.TrimStart('$')] = text);

    [Step("expect NAME is TEXT...", "until the object's text is exactly this")]
    public Condition Is(string name, string text) => Test(name, shown => shown == Expand(text));

    [Step("expect NAME is not TEXT...", "until it is anything else")]
    public Condition IsNot(string name, string text) => Test(name, shown => shown != Expand(text));

    [Step("expect NAME contains TEXT...", "until it contains this")]
    public Condition Contains(string name, string text) => Test(name, shown => shown.Contains(Expand(text)));

    [Step("expect number NAME OPERATOR SUM...", "until its first number is = != < <= > >= a sum such as 5 or $gold - 800")]
    public Condition Compare(string name, string comparison, string sum)
    {
        // The sum is evaluated once, when the condition is made, so bad syntax or an unknown
        // variable throws before any polling.
        double expected = Evaluate(sum);
        Func<double, bool> holds = comparison switch
        {
            "=" => number => number == expected,
            "!=" => number => number != expected,
            "<" => number => number < expected,
            "<=" => number => number <= expected,
            ">" => number => number > expected,
            ">=" => number => number >= expected,
            _ => throw new StepException($"\"{comparison}\" should be one of = != < <= > >="),
        };
        // A text without a number counts as not holding, whatever the operator, even !=.
        var test = Test(name, shown => FirstNumber(shown) is { } number && holds(number));
        return () => test() is { } problem ? $"{problem}; expected {comparison} {expected}" : null;
    }

    /// <summary>Replaces each $VARIABLE with its remembered text.</summary>
    public string Expand(string text) => Variable().Replace(text, match =>
        driver.State.Variables.GetValueOrDefault(match.Groups[1].Value) ?? throw new StepException($"{match.Value} was not remembered"));

    public double Evaluate(string sum)
    {
        // The added "+" gives the first operand a sign to pair with: $gold - 800 with 1,200
        // remembered becomes + 1,200 and - 800, so 400. A sum that is empty or ends in an operator
        // leaves a lone word, which the pattern below rejects.
        string[] words = ["+", .. sum.Split(' ', StringSplitOptions.RemoveEmptyEntries)];
        double total = 0;
        foreach (string[] term in words.Chunk(2))
        {
            if (term is not ["+" or "-", var operand]) throw new StepException($"\"{sum}\" should be a sum such as $gold - 800");
            double value = FirstNumber(Expand(operand)) ?? throw new StepException($"\"{Expand(operand)}\" contains no number");
            total += term[0] == "-" ? -value : value;
        }
        // Sums of decimal fractions must compare equal to what is printed.
        return Math.Round(total, 6);
    }

    Condition Test(string name, Func<string, bool> holds) => () =>
    {
        var found = driver.Visible.Find(name);
        if (found.Count == 0) return driver.Visible.WhyNotFound(name);
        if (found.Count > 1) return $"the name matches {found.Count} objects. Write more of the path, or {name}[1]";
        string text = driver.Visible.TextOf(found[0].Object);
        return holds(text) ? null : $"{found[0].Object.Path} shows \"{text}\"";
    };

    /// <summary>Waits for a text that stays the same for some frames, so that a number isn't read while it counts up.</summary>
    IEnumerable WhenSteady(string name, Action<string> use)
    {
        const int steadyFrames = 10;
        string last = "";
        int frames = 0;
        // The predicate keeps its count between polls: a new text resets it to 0, so the same
        // non-empty text must be read 11 times in a row.
        yield return driver.Until(Test(name, text =>
        {
            frames = text == last ? frames + 1 : 0;
            last = text;
            return text != "" && frames >= steadyFrames;
        }));
        use(last);
    }

    static double? FirstNumber(string text) =>
        Number().Match(text) is { Success: true } match ? StepDefinition.Number(match.Value.Replace(",", "")) : null;

    /// <summary>
    /// Takes commas only before groups of three digits: "1,234.5 gold" gives 1234.5, and "12,34"
    /// gives 12.
    /// </summary>
    [GeneratedRegex(@"-?[0-9]+(,[0-9]{3})*(\.[0-9]+)?")]
    private static partial Regex Number();

    [GeneratedRegex(@"\$([A-Za-z_][A-Za-z0-9_]*)")]
    private static partial Regex Variable();
}
