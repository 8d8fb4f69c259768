/*
 * Decides whether a script line fits one step's syntax, and turns the words of the line into
 * arguments for the step's method. Matches comes first and checks only the count of words and the
 * keywords; Bind relies on that and reports words of the wrong type. Arguments that are steps or
 * conditions themselves go back through StepRegistry, so nested steps are checked at the same
 * time.
 */
using System.Globalization;
using System.Numerics;
using System.Reflection;
using Kelvarin.Engine;

namespace Kelvarin.Desktop.Drive;

/// <summary>A method with a <see cref="StepAttribute"/>: matches lines against its syntax and converts their words to arguments.</summary>
sealed class StepDefinition(MethodInfo method, StepAttribute attribute)
{
    readonly string[] _syntax = attribute.Syntax.Split(' ');

    public MethodInfo Method => method;
    public string Syntax => attribute.Syntax;
    public string Help => attribute.Help;

    /// <summary>Of several definitions that match a line, the one with the most keywords is meant.</summary>
    public int KeywordCount => _syntax.Count(IsKeyword);

    bool TakesRestOfLine => _syntax[^1].EndsWith("...", StringComparison.Ordinal);

    static bool IsKeyword(string word) => char.IsLower(word[0]);

    public bool Matches(Word[] words)
    {
        // With "wait NAME [SECONDS]" two or three words fit. Only a last word ending in "..." lets
        // a line be longer than its syntax.
        int required = _syntax.Count(word => word[0] != '[');
        if (words.Length < required || words.Length > _syntax.Length && !TakesRestOfLine) return false;
        // Zip stops at the shorter side, so an omitted optional word isn't compared. A quoted word
        // never counts as a keyword.
        return _syntax.Zip(words).All(pair => !IsKeyword(pair.First) || pair.Second is { IsQuoted: false } word && word.Text == pair.First);
    }

    /// <summary>
    /// The method's arguments for a line that matches. Throws a <see cref="StepException"/> for a word of the wrong type.
    /// </summary>
    public object?[] Bind(Step step, Word[] words, Driver driver)
    {
        // Holds the words without the keywords. Parameters take from it in their order, so that
        // order must be the one in the syntax.
        var values = new Queue<string>();
        for (int i = 0; i < Math.Min(words.Length, _syntax.Length); i++)
        {
            if (IsKeyword(_syntax[i])) continue;
            // Several words are cut from the source as written, spacing included; a single one is
            // taken as the split word.
            bool isRestOfLine = i == _syntax.Length - 1 && words.Length > _syntax.Length;
            values.Enqueue(isRestOfLine ? step.Source[words[i].Start..] : words[i].Text);
        }
        return [.. method.GetParameters().Select(parameter => Argument(parameter, values, step, driver))];
    }

    static object? Argument(ParameterInfo parameter, Queue<string> values, Step step, Driver driver)
    {
        var type = Nullable.GetUnderlyingType(parameter.ParameterType) ?? parameter.ParameterType;
        // Comes before the queue is touched, since a body uses up no word of the line.
        if (type == typeof(IReadOnlyList<Step>)) return step.Body ?? throw new StepException("its \"end\" is missing");
        // The words have run out, so an optional parameter was omitted.
        if (!values.TryDequeue(out string? word)) return parameter.DefaultValue;

        if (type == typeof(string)) return word;
        if (type == typeof(double)) return Number(word);
        if (type == typeof(float)) return (float)Number(word);
        if (type == typeof(int)) return WholeNumber(word);
        if (type == typeof(Vector2)) return new Vector2((float)Number(word), (float)Number(values.Dequeue()));
        // Must stay ahead of the general enum case, which knows neither "back" nor bare digits.
        if (type == typeof(Key)) return ParseKey(word);
        if (type == typeof(Condition)) return StepRegistry.BindCondition(new Step(step.Line, word), driver);
        if (type == typeof(Step)) return Validated(new Step(step.Line, word), driver);
        if (type.IsEnum) return EnumValue(type, word);
        throw new NotSupportedException($"{parameter.Member.Name}: a step can't take a {type.Name}");
    }

    /// <summary>
    /// The iterator is dropped unrun; binding it is enough to throw for a faulty step before the
    /// script reaches it.
    /// </summary>
    static Step Validated(Step step, Driver driver)
    {
        StepRegistry.Bind(step, driver);
        return step;
    }

    public static double Number(string word) =>
        double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out double number) && double.IsFinite(number)
            ? number
            : throw new StepException($"\"{word}\" should be a number");

    public static int WholeNumber(string word) => int.TryParse(word, CultureInfo.InvariantCulture, out int number)
        ? number
        : throw new StepException($"\"{word}\" should be a whole number");

    /// <summary>
    /// TryParse also accepts numbers, even undefined ones, which IsDefined then refuses.
    /// </summary>
    static object EnumValue(Type type, string word) =>
        Enum.TryParse(type, word, ignoreCase: true, out object? value) && Enum.IsDefined(type, value)
            ? value
            : throw new StepException($"\"{word}\" should be one of {string.Join(", ", Enum.GetNames(type))}");

    /// <summary>
    /// "5" becomes "Digit5", as TryParse would otherwise read it as the enum's value 5. The range
    /// shuts out None and Count, which are names but not keys.
    /// </summary>
    static Key ParseKey(string word)
    {
        if (word == "back") return Key.Escape;
        string name = char.IsAsciiDigit(word.FirstOrDefault()) ? $"Digit{word}" : word;
        return Enum.TryParse(name, ignoreCase: true, out Key key) && key is > Key.None and < Key.Count
            ? key
            : throw new StepException($"there is no key \"{word}\"");
    }
}
