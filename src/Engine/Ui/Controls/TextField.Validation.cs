using System.Text;
using Kelvarin.Data;

namespace Kelvarin.Engine;

// Which characters the content types take.
partial class TextField
{
    const string EmailMarks = "!#$%&'*+-/=?^_`{|}~";

    /// <summary>Returns what may be inserted between two texts, at most as long as <paramref name="remaining"/>.</summary>
    string Allowed(string added, string before, string after, int remaining)
    {
        var allowed = new StringBuilder(added.Length);
        for (int i = 0; i < added.Length; i++)
        {
            char previous = allowed.Length > 0 ? allowed[^1] : before.Length > 0 ? before[^1] : '\0';
            char c = added[i];
            bool fits = c == '\n' ? LineType == LineType.MultiLineNewline : !char.IsControl(c) && ContentType switch
            {
                ContentType.IntegerNumber => char.IsAsciiDigit(c) || c == '-' && previous == '\0',
                ContentType.DecimalNumber => char.IsAsciiDigit(c) || c == '-' && previous == '\0' || c == '.' && IsNew(c),
                ContentType.Alphanumeric => char.IsAsciiLetterOrDigit(c),
                ContentType.Pin => char.IsAsciiDigit(c),
                // Passwords show one dot per UTF-16 unit, so surrogate pairs are rejected.
                ContentType.Password => !char.IsSurrogate(c),
                ContentType.Name => char.IsLetter(added, i) || char.IsLowSurrogate(c) && char.IsHighSurrogate(previous)
                    || c is ' ' or '-' or '\'' or '·' && (char.IsLetter(previous) || char.IsLowSurrogate(previous)),
                ContentType.EmailAddress => char.IsAsciiLetterOrDigit(c) || EmailMarks.Contains(c)
                    || c is '.' or '@' && previous is not ('\0' or '.' or '@') && (c == '.' || IsNew(c)),
                _ => true,
            };
            if (!fits) continue;
            bool isInitial = ContentType == ContentType.Name && previous is '\0' or ' ' or '-';
            allowed.Append(isInitial ? char.ToUpperInvariant(c) : c);

            bool IsNew(char mark) => !before.Contains(mark) && !after.Contains(mark) && !allowed.ToString().Contains(mark);
        }
        return Characters.Shorten(allowed.ToString(), remaining);
    }
}
