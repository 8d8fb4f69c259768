using System.Security.Cryptography;
using System.Text;

namespace Kelvarin.Rules;

/// <summary>The signed form in which a purchase goes to the payment gateway: unescaped fields, with the signature last.</summary>
public static class PaymentForm
{
    const string SignatureField = "&mhtSignature=";

    /// <summary>Joins the fields, sorted by name. Blank ones are dropped.</summary>
    public static string ToQueryString(IEnumerable<KeyValuePair<string, string>> fields) =>
        string.Join('&', fields.Where(field => !string.IsNullOrWhiteSpace(field.Value))
            .OrderBy(field => field.Key, StringComparer.Ordinal)
            .Select(field => $"{field.Key}={field.Value}"));

    public static string Sign(string query, string key) => query + SignatureField + Digest($"{query}&{Digest(key)}");

    /// <summary>Returns the fields of a form that was signed with this key; null if it wasn't, or is malformed.</summary>
    public static Dictionary<string, string>? Read(string form, string key)
    {
        int end = form.LastIndexOf(SignatureField, StringComparison.Ordinal);
        if (end < 0) return null;
        string query = form[..end];
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(form), Encoding.UTF8.GetBytes(Sign(query, key)))) return null;

        var fields = new Dictionary<string, string>();
        foreach (string field in query.Split('&'))
        {
            int split = field.IndexOf('=');
            if (split < 0 || !fields.TryAdd(field[..split], field[(split + 1)..])) return null;
        }
        return fields;
    }

    /// <summary>Returns the MD5 hash in lower-case hexadecimal digits, which the gateway's signatures use.</summary>
    public static string Digest(string text) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text)));
}
