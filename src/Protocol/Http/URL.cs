using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Protocol.HTTP;

/// <summary>
/// Addresses of the account and update services. The base address is used as it is; whatever is put behind it is escaped, so that
/// no value can change the address around it. They hold digests and signs: never log one.
/// </summary>
public static class URL
{
    /// <summary>Answered by an <c>IServerState</c>.</summary>
    public static string VersionCheck(string url) => url + "/update/dynamic/get_version";

    /// <summary>
    /// What changed between the installed version (<paramref name="client"/>) and the server's; answered by an <c>UpdateInfo</c>.
    /// </summary>
    public static string UpdateInfo(string url, long version, long client) => Join(url, "/update/static/get_update/", version, client);

    /// <summary>One bulletin; answered by an <c>UpdateLog</c>.</summary>
    public static string UpdateLog(string url, int id) => Join(url, "/update/static/log/", id);

    /// <summary>The gzip stream of one item.</summary>
    public static string Download(string url, long version, string fileName) => Join(url, "/update/static/file/", version, fileName);

    /// <summary>Answered by an <c>ICreateState</c>. <paramref name="pw"/> is the digest of account and password.</summary>
    public static string CreateAccount(string url, string account, string pw, string name, string id) =>
        Join(url, "/tolvane/create/", account, pw, name, id);

    /// <summary>
    /// Answered by an <c>ILoginState</c>. <paramref name="sign"/> is the digest of <paramref name="time"/>, the UTC time in whole
    /// seconds, and the password's digest.
    /// </summary>
    public static string LoginAccount(string url, string account, long time, string sign, int serverId) =>
        Join(url, "/tolvane/login/", account, time, sign, serverId);

    /// <summary>The form in which passwords and signs travel: 27 characters, whatever the text.</summary>
    public static string Digest(string text) => Base64Url.EncodeToString(SHA1.HashData(Encoding.UTF8.GetBytes(text)));

    /// <summary>Names and values in the order given, without a question mark.</summary>
    public static string ConstructQueryString(IEnumerable<KeyValuePair<string, string>> parameters) =>
        string.Join('&', parameters.Select(p => Uri.EscapeDataString(p.Key) + "=" + Uri.EscapeDataString(p.Value)));

    static string Join(string url, string path, params ReadOnlySpan<object> segments)
    {
        var address = new StringBuilder(url).Append(path);
        for (int i = 0; i < segments.Length; i++)
            address.Append(i == 0 ? "" : "/").Append(Uri.EscapeDataString(FormattableString.Invariant($"{segments[i]}")));
        return address.ToString();
    }
}
