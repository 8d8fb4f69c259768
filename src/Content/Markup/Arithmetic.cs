/*
 * Evaluates an expression by recursive descent. Evaluate calls Terms for sums, Terms calls Factors
 * for products, and Factors calls One for a single operand, so products bind tighter than sums.
 * All of them advance the shared position _at, which is never reset, so an instance evaluates
 * once.
 */
using System.Globalization;

namespace Kelvarin.Content;

/// <summary>Evaluates expressions such as {width - 48}: numbers and names with + - * /, parentheses, and sin and cos of degrees.</summary>
ref struct Arithmetic(string text, IReadOnlyDictionary<string, string> values, SourceLocation place)
{
    int _at;

    public string Evaluate()
    {
        float result = Terms();
        // Dividing floats by 0 doesn't throw but gives infinity or NaN, which would otherwise end
        // up in the text.
        if (!float.IsFinite(result)) throw Wrong("division by 0");
        return Next() == '\0' ? result.ToString(CultureInfo.InvariantCulture) : throw Wrong("unexpected text at the end");
    }

    float Terms()
    {
        // Adding up in a loop groups from the left: 10 - 4 - 3 is 3, not 9.
        float sum = Factors();
        while (Next() is '+' or '-') sum = text[_at++] == '+' ? sum + Factors() : sum - Factors();
        return sum;
    }

    float Factors()
    {
        float product = One();
        while (Next() is '*' or '/') product = text[_at++] == '*' ? product * One() : product / One();
        return product;
    }

    float One()
    {
        if (Next() == '(')
        {
            _at++;
            float inner = Terms();
            // The comparison always holds; it is there to step over the bracket within the
            // expression.
            return Next() == ')' && ++_at > 0 ? inner : throw Wrong("a bracket isn't closed");
        }
        if (Next() == '-' && ++_at > 0) return -One();
        int start = _at;
        while (_at < text.Length && (char.IsLetterOrDigit(text[_at]) || text[_at] is '.' or '_')) _at++;
        string word = text[start.._at];
        // One reads just the bracket, so "sin(30) * 2" is 0.5 * 2. Without a bracket, "sin" is an
        // ordinary name.
        if (word is "sin" or "cos" && Next() == '(') return Wave(word, degrees: One());
        // A value must be a plain number, as it isn't evaluated itself: "10 + 2" fails.
        if (values.TryGetValue(word, out string? value)) word = value;
        return float.TryParse(word, CultureInfo.InvariantCulture, out float number) ? number : throw Wrong($"\"{word}\" is not a number");
    }

    /// <summary>Rounded, so that a result near 0 isn't printed with an exponent.</summary>
    static float Wave(string function, float degrees) =>
        MathF.Round(function == "sin" ? float.SinPi(degrees / 180) : float.CosPi(degrees / 180), 4);

    /// <summary>
    /// Skips spaces and returns the next character without consuming it, or '\0' at the end.
    /// </summary>
    char Next()
    {
        while (_at < text.Length && text[_at] == ' ') _at++;
        return _at < text.Length ? text[_at] : '\0';
    }

    readonly ContentException Wrong(string why) => new(place, $"{{{text}}} can't be evaluated: {why}");
}
