namespace Kelmo;

/// <summary>
/// Opens addresses and reads their answers piece by piece. Each piece has its time: less than it asks for within the limit
/// is no progress, so that no server holds a worker by dripping.
/// </summary>
internal static class HttpBody
{
    static readonly HttpClient Http = new(new SocketsHttpHandler
    {
        UseProxy = false,
        UseCookies = false,
        MaxConnectionsPerServer = 50,
        PooledConnectionIdleTimeout = TimeSpan.FromSeconds(30),
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>Returns with the head of a successful answer; a status of failure is an exception.</summary>
    public static async Task<HttpResponseMessage> Open(HttpRequestMessage request, CancellationToken stop)
    {
        var response = await Http.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, stop);
        return response.EnsureSuccessStatusCode();
    }

    /// <summary>Fewer bytes than <paramref name="least"/> mean that the body is over.</summary>
    public static ValueTask<int> Read(
        Stream body, Memory<byte> target, int least, CancellationTokenSource limit, TimeSpan time)
    {
        limit.CancelAfter(time);
        return body.ReadAtLeastAsync(target, least, throwOnEndOfStream: false, limit.Token);
    }
}
