namespace Kelvarin.Data;

/// <summary>Suggests corrections for misspelled names.</summary>
public static class Spelling
{
    /// <summary>Returns " Did you mean "x"?", or an empty string if no name is close.</summary>
    public static string Suggest(string written, IEnumerable<string> names)
    {
        string? best = names.MinBy(name => Distance(written, name));
        return best is not null && Distance(written, best) <= (written.Length < 4 ? 1 : Math.Max(2, written.Length / 3))
            ? $" Did you mean \"{best}\"?"
            : "";
    }

    /// <summary>Returns the case-insensitive edit distance.</summary>
    static int Distance(string a, string b)
    {
        (a, b) = (a.ToLowerInvariant(), b.ToLowerInvariant());
        int[] row = [.. Enumerable.Range(0, b.Length + 1)];
        for (int i = 1; i <= a.Length; i++)
        {
            int corner = row[0];
            row[0] = i;
            for (int j = 1; j <= b.Length; j++)
            {
                int change = corner + (a[i - 1] == b[j - 1] ? 0 : 1);
                corner = row[j];
                row[j] = Math.Min(change, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[^1];
    }
}
