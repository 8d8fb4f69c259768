using System.Net;

namespace Kelvarin.Game;

/// <summary>HTTP requests to the web services. They run on the thread pool; an await on the main thread resumes there.</summary>
public static class Web
{
    static readonly Lazy<HttpClient> _client =
        new(() => new(new SocketsHttpHandler { ConnectTimeout = TimeSpan.FromSeconds(5) }) { Timeout = TimeSpan.FromSeconds(30) });

    /// <summary>Returns the response body for any status. Throws an <see cref="HttpRequestException"/> when there is no response.</summary>
    public static Task<byte[]> GetAnyStatus(string address) => Task.Run(() => Send(new(HttpMethod.Get, address), mustSucceed: false));

    /// <inheritdoc cref="GetAnyStatus(string)"/>
    public static Task<byte[]> GetAnyStatus(HttpRequestMessage request) => Task.Run(() => Send(request, mustSucceed: false));

    /// <summary>Returns the response body; throws on an error status too.</summary>
    public static Task<byte[]> Get(string address) => Task.Run(() => Send(new(HttpMethod.Get, address), mustSucceed: true));

    /// <summary>Sends a request with a body or headers; throws on an error status.</summary>
    public static Task<byte[]> Get(HttpRequestMessage request) => Task.Run(() => Send(request, mustSucceed: true));

    /// <summary>Opens the response body as a stream.</summary>
    public static async Task<Stream> Open(string address)
    {
        var answer = await _client.Value.GetAsync(address, HttpCompletionOption.ResponseHeadersRead).ConfigureAwait(false);
        return await answer.EnsureSuccessStatusCode().Content.ReadAsStreamAsync().ConfigureAwait(false);
    }

    /// <summary>
    /// For servers that aren't ours: names the game, and gives up on a response that takes too long or has more bytes than this. Throws a
    /// <see cref="HttpRequestException"/> for any failure.
    /// </summary>
    public static Task<byte[]> GetForeign(Uri address, int maxBytes, TimeSpan timeout) => Task.Run(async () =>
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, address);
        request.Headers.UserAgent.ParseAdd("Kelvarin");
        using var patience = new CancellationTokenSource(timeout);
        try
        {
            using var response = await _client.Value.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, patience.Token);
            response.EnsureSuccessStatusCode();
            await response.Content.LoadIntoBufferAsync(maxBytes, patience.Token);
            return await response.Content.ReadAsByteArrayAsync();
        }
        catch (Exception e) when (e is OperationCanceledException or IOException)
        {
            throw new HttpRequestException(HttpRequestError.ConnectionError, "no complete response in time", e);
        }
    });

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

    /// <summary>Logs a failed request, without its address, and notifies the screens.</summary>
    public static void Fail(HttpRequestException e)
    {
        Data.Log.Error($"网络请求失败：{e.Message}");
        if (e.InnerException is StoreException reason) PlainMessage.Show(reason);
        else Notifier.Dispatch(NotifierEventType.NetRequestFailed);
    }
}
