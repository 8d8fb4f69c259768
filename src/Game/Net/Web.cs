using System.Net;

namespace Kelvarin.Game;

/// <summary>Requests to the web services. They run on other threads; whoever awaits them on the main thread goes on there.</summary>
public static class Web
{
    static readonly Lazy<HttpClient> _client =
        new(() => new(new SocketsHttpHandler { ConnectTimeout = TimeSpan.FromSeconds(5) }) { Timeout = TimeSpan.FromSeconds(30) });

    /// <summary>The answer's body, whatever its status says. Throws an <see cref="HttpRequestException"/> when nobody answers.</summary>
    public static Task<byte[]> GetAnyStatus(string address) => Task.Run(() => Send(new(HttpMethod.Get, address), mustSucceed: false));

    /// <summary>The same for what must be there: an error status fails as well.</summary>
    public static Task<byte[]> Get(string address) => Task.Run(() => Send(new(HttpMethod.Get, address), mustSucceed: true));

    /// <summary>The same for a request with a body or headers.</summary>
    public static Task<byte[]> Get(HttpRequestMessage request) => Task.Run(() => Send(request, mustSucceed: true));

    /// <summary>A body that is read while it comes.</summary>
    public static async Task<Stream> Open(string address)
    {
        var answer = await _client.Value.GetAsync(address, HttpCompletionOption.ResponseHeadersRead).ConfigureAwait(false);
        return await answer.EnsureSuccessStatusCode().Content.ReadAsStreamAsync().ConfigureAwait(false);
    }

    static async Task<byte[]> Send(HttpRequestMessage request, bool mustSucceed)
    {
        try
        {
            using var _ = request;
            using var answer = await _client.Value.SendAsync(request);
            if (mustSucceed) answer.EnsureSuccessStatusCode();
            return await answer.Content.ReadAsByteArrayAsync();
        }
        catch (OperationCanceledException e)
        {
            throw new HttpRequestException(HttpRequestError.ConnectionError, "no answer in time", e, HttpStatusCode.RequestTimeout);
        }
    }

    /// <summary>Logs a failed request, without its address, and tells the screens, which tell the player.</summary>
    public static void Fail(HttpRequestException e)
    {
        Engine.Log.Error($"网络请求失败：{e.Message}");
        Notifier.Dispatch(NotifierEventType.NetRequestFailed);
    }
}
